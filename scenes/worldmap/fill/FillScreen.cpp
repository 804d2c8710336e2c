/*
 * Builds the screen on which a country fills up after a level, and hands its pieces to a
 * WorldV3CountryFillScreen, which runs it. AddFillScreen makes the object inactive, then adds the
 * layers from back to front: sky, a button over the whole screen, the country, the texts and
 * controls, and the effects. The helpers only create pieces and store them in the view's fields,
 * so a piece left out here would be a field left unset there. The sky and the country use the
 * whole canvas, while the texts and controls keep to the safe area.
 */
#include "scenes/worldmap/fill/FillScreen.h"

#include "engine/audio/Sound.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Emitter.h"
#include "game/meta/worldmap/CountryMilestonesPrizeBubbleView.h"
#include "game/meta/worldmap/CountryShapesController.h"
#include "game/meta/worldmap/WorldV3CountryFillScreen.h"
#include "game/meta/worldmap/WorldV3CountryFillView.h"
#include "game/ui/Confetti.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {
void AddGround(Rect& screen) {
  screen.AddChild<Drawing>("Sky", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("1F6BEF"), .bottom = Color::Hex("C4FDFF")});
  });
  kit::AddRays(screen, Layout::Center({3000, 3000}, {0, 60}), 0.2f);
}

// Draws one of the two faces of a gift and returns its object through `object`, so that the view
// can switch between closed and opened.
void AddBubbleGround(Rect& bubble, const char* name, Color color, Ref<GameObject>& object) {
  Drawing& ground = bubble.AddChild<Drawing>(name, Layout::Fill());
  // The color is captured by value because the painter is kept and runs after this function has
  // returned. Half the width as rounding makes a circle of the square bubble: 144 wide gives a
  // radius of 72.
  ground.SetPainter([color](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({4, -8}, size, size.x / 2, 12, kit::Ink.WithAlpha(0.35f));
    brush.Box({}, size, {.top = color, .bottom = color, .rounding = size.x / 2, .edge = 7});
  });
  object = ground.Object();
}

CountryMilestonesPrizeBubbleView& AddGift(Rect& country) {
  constexpr float width = 144;
  // As a share of the bubble's size, measured from its lower left corner. The negative height puts
  // the foot below the bubble: 0.25 of 144 is 36 units, so the bubble floats that far above the
  // point where it is placed.
  const Vec2 foot = {0.5f, -0.25f};
  Rect& bubble = country.AddPanel("Gift", {{0, 0}, {0, 0}, foot, {}, {width, width}});
  CountryMilestonesPrizeBubbleView& view = bubble.Object().Add<CountryMilestonesPrizeBubbleView>();
  AddBubbleGround(bubble, "Closed", Color::Hex("F1ECFF"), view.closed);
  kit::AddPicture(*view.closed->Get<Rect>(), "Picture", Layout::Center({100, 100}), "icons/wrapped-gift");
  AddBubbleGround(bubble, "Opened", Color::Hex("4FCB6B"), view.opened);
  Rect& opened = *view.opened->Get<Rect>();
  view.icon = kit::AddPicture(opened, "Icon", Layout::Center({80, 80}, {0, 16}), "icons/coin");
  view.amount = kit::AddText(opened, "Amount", Layout::Center({140, 50}, {0, -36}), kit::Title(40, Hue::Leaf));
  kit::AddPicture(opened, "Tick", Layout::Center({54, 54}, {54, 54}), "icons/check-mark-button");
  return view;
}

void AddCountry(WorldV3CountryFillScreen& view, Rect& screen, bool hasGifts) {
  view.countryFillView = screen.AddChild<WorldV3CountryFillView>("Country", Layout::Center({960, 960}, {0, 50}));
  Rect& country = view.countryFillView->Area();
  view.countryFillText =
      kit::AddText(country, "Percent", Layout::Center({600, 220}, {0, 30}), kit::Outlined(170, "8A3F06", "6E3004"));
  // Without gifts the list stays empty, otherwise it holds two bubbles. They are children of the
  // country, so they move and scale with it.
  for (int i = 0; i < (hasGifts ? 2 : 0); ++i) view.prizeViews.push_back(AddGift(country));
}

void AddPoints(WorldV3CountryFillScreen& view, Rect& safe) {
  // Takes the heights from 350 to 520 above the lower edge. The "Completed" header in AddHeader
  // takes 340 to 520, so the two would cover each other if both were shown.
  view.gameplayFillView = safe.AddPanel("Points", Layout::Bottom({860, 170}, 350));
  Rect& panel = *view.gameplayFillView;
  panel.AddChild<Drawing>("Ground", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Panel({}, size);
  });
  view.gameplayFillViewBar = kit::AddBar(panel, "Bar", Layout::Center({740, 84}, {0, 6}));
  // Has the same center and height as the bar, so the gain is written on the bar itself.
  view.gameplayFillViewText = kit::AddText(panel, "Gain", Layout::Center({300, 84}, {0, 6}), kit::Title(46));
}

void AddButtons(WorldV3CountryFillScreen& view, Rect& safe) {
  view.paintbucketButton =
      kit::AddButton(safe, "Paint bucket", Layout::Bottom({470, 150}, 180), Hue::Grape, "+15%", "icons/bucket");
  // The caption that AddButton has just made. The view needs it to change the share written on the
  // button. The call to front() relies on the button having at least one label.
  view.paintbucketText = *view.paintbucketButton->Object().FindAllBelow<Label>().front();
  // Ends at a height of 150, which leaves 30 units below the paint bucket button, whose lower edge
  // is at 180.
  view.tapToContinue = kit::AddText(safe, "Tap to continue", Layout::Bottom({900, 80}, 70), kit::Title(50, Hue::Lagoon),
                                    LocalizationManager::GetString("TAP_TO_CONTINUE"));
}

void AddHeader(WorldV3CountryFillScreen& view, Rect& safe) {
  view.countryFlag = safe.AddChild<Picture>("Flag", Layout::Top({200, 150}, 90));
  view.countryFlag->SetRounding(34);
  view.countryTitle = kit::AddText(safe, "Country name", Layout::Top({1000, 130}, 262), kit::Title(100));
  view.header = safe.AddPanel("Completed", Layout::Bottom({1000, 180}, 340));
  view.headerText = kit::AddText(*view.header, "Text", Layout::Fill(), kit::Gold(120), "", kit::GoldTop);
}
}  // namespace

WorldV3CountryFillScreen& AddFillScreen(Scene& scene, bool hasGifts) {
  GameObject& object = scene.AddObject("Country fill screen");
  // Switched off before any component is added, so nothing of the half-built screen is shown.
  object.SetActive(false);
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(60);
  canvas.SetLeastHeight(1920);
  Rect& screen = canvas.Area();
  WorldV3CountryFillScreen& view = object.Add<WorldV3CountryFillScreen>();
  AddGround(screen);
  // Lies above the sky but below all that follows, so a tap almost anywhere continues, while the
  // paint bucket button still gets its own taps.
  view.tapButton = screen.AddChild<Button>("Continue", Layout::Fill());
  AddCountry(view, screen, hasGifts);
  Rect& safe = canvas.SafeArea();
  AddHeader(view, safe);
  AddPoints(view, safe);
  AddButtons(view, safe);
  // The effects are added last and to the whole screen, so paint and confetti pass in front of the
  // texts and aren't cut to the safe area.
  view.gameplayFillParticles = screen.AddChild<Emitter>("Paint", Layout::Fill());
  view.countryCompleteConfetti = screen.AddChild<Confetti>("Confetti", Layout::Center({10, 10}));
  view.sound = object.Add<Sound>();
  return view;
}

}  // namespace scenes
