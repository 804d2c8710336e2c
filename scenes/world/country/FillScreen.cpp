#include "engine/audio/Sound.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Emitter.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryMilestonesCountryFillScreen.h"
#include "game/world/country/PaintBucketInMainMenuButtonView.h"
#include "game/world/country/WorldV3CountryFillIndicatorView.h"
#include "game/world/country/WorldV3CountryFillScreen.h"
#include "game/world/country/WorldV3CountryFillView.h"
#include "game/world/map/WorldV3OpponentLabelView.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/Purse.h"
#include "scenes/world/WorldTemplates.h"
#include "scenes/world/country/FillingCountry.h"

namespace scenes {
using namespace game;

namespace {
// Paints a row of clouds of about this height. `first` varies the row.
void AddClouds(Brush& brush, Vec2 size, float height, int first, Color color) {
  constexpr float widths[] = {620, 430, 560, 380, 690};
  constexpr float rise[] = {0, -70, 20, -50, 40};
  for (int i = 0; i < 5; ++i) {
    const int next = (i + first) % 5;
    const float width = widths[next], middle = size.x * (-0.04f + 0.27f * static_cast<float>(i));
    const Vec2 foot = {middle - width / 2, height + rise[next] - width};
    brush.Box(foot, foot + Vec2{width, width}, {.top = color, .bottom = color.WithAlpha(0), .rounding = width / 2});
  }
}

void AddGround(Rect& screen) {
  screen.AddChild<Drawing>("Sky", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("1F6BEF"), .bottom = Color::Hex("C4FDFF")});
    const Vec2 middle = size * 0.5f + Vec2{0, 60};
    for (const float radius : {370.0f, 540.0f, 740.0f}) {
      kit::PaintDisc(brush, middle, radius, Color::White.WithAlpha(0.09f));
    }
  });
  kit::AddRays(screen, Layout::Center({3000, 3000}, {0, 60}), 0.2f);
  screen.AddChild<Drawing>("Clouds", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    AddClouds(brush, size, 730, 0, Color::Hex("A9E4FF").WithAlpha(0.6f));
    AddClouds(brush, size, 500, 2, Color::Hex("BFF1FF").WithAlpha(0.75f));
    AddClouds(brush, size, 230, 4, Color::Hex("E4FCFF").WithAlpha(0.9f));
  });
}

// Places the country where the home screen shows it. If the phone is folded while the country fills, the country keeps
// its size, since the gifts on it have fixed places.
class FillingPlace : public Component {
 public:
  Ref<Rect> country;

 private:
  void OnEnabled() override {
    width_ = 960 + RoomForCountry() * 0.4f;
    OnFrame();
  }
  void OnFrame() override { country->SetLayout(Layout::Center({width_, width_}, {0, 60 - RoomForCountry() * 0.35f})); }
  float width_ = 0;
};

void AddCountry(WorldV3CountryFillScreen& view, Rect& screen, bool hasGifts) {
  const Layout place = Layout::Center({960, 960}, {0, 60});
  view.raysNew = kit::AddRays(screen, Layout::Center({3000, 3000}, {0, 60}), 0.4f).Area();
  view.raysNew->Place().SetScale(0.3f);
  view.countryFillView = AddFillingCountry(screen, place, hasGifts);
  Rect& country = view.countryFillView->Area();
  screen.Object().Get<FillingPlace>()->country = country;
  if (!hasGifts) {
    view.countryFillText =
        kit::AddText(country, "Percent", {{0, 0}, {0, 0}, {0.5f, 0.5f}, {}, {600, 220}}, ShareStyle(185));
  }
  view.flagWithPole = country.AddPanel("Flag pole", {{0, 0}, {0, 0}, {0.5f, 0}, {}, {22, 330}});
  view.flagWithPole->AddChild<Drawing>("Pole", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({-30, -14}, {60 + size.x, 34}, 17, 10, kit::Ink.WithAlpha(0.4f));
    brush.Box({}, size,
              {.bottom = Color::Hex("C9BDEB"), .rounding = size.x / 2, .edge = 4, .edgeColor = Color::Hex("A99BD6")});
  });
}

void AddPoints(WorldV3CountryFillScreen& view, Rect& safe) {
  view.gameplayFillView = safe.AddPanel("Points", Layout::Bottom({860, 170}, 350));
  Rect& panel = *view.gameplayFillView;
  kit::AddGround(panel, [](Brush& brush, Vec2 size) { Moulded(brush).Panel({}, size); });
  view.levelText =
      kit::AddText(panel, "Level", Layout::At({0, 0.5f}, {250, 84}, {36, 6}), kit::Plain(46), "", kit::Ink);
  view.gameplayFillViewBar = kit::AddBar(panel, "Bar", Layout::At({1, 0.5f}, {500, 84}, {50, 6}));
  view.gameplayFillViewText =  // the text is at the end of the bar, where the points start to fly
      kit::AddText(view.gameplayFillViewBar->Area(), "Gain", Layout::At({1, 0.5f}, {170, 76}, {12, 0}), kit::Title(50));
}

void AddOpponent(WorldV3CountryFillScreen& view, Rect& safe) {
  Rect& place = safe.AddPanel("Rival", Layout::Bottom({620, 104}, 436));  // below the flag on the coast
  view.gameplayFillWithOpponentLabelY = 250;
  kit::AddGround(place, [](Brush& brush, Vec2 size) { Moulded(brush).Purse({}, size); });
  constexpr float besideFace = 122;
  WorldV3OpponentLabelView& label = place.Object().Add<WorldV3OpponentLabelView>();
  label.labelText = kit::AddText(place, "Word", Layout::At({0, 1}, {460, 40}, {besideFace, 10}), kit::Title(28));
  label.profileImage = kit::AddAvatar(place, "Face", Layout::At({0, 0.5f}, {124, 124}, {-20, 0}), "avatars/fox");
  label.opponentNameText = kit::AddText(place, "Name", Layout::At({0, 0}, {460, 56}, {besideFace, 8}), kit::Title(46));
  view.opponentLabelView = label;
}

void AddBucket(WorldV3CountryFillScreen& view, Rect& safe) {
  Button& button =
      kit::AddButton(safe, "Paint bucket", Layout::Bottom({470, 150}, 180), Hue::Grape, "+15%", "icons/bucket");
  PaintBucketInMainMenuButtonView& offer = safe.Object().Add<PaintBucketInMainMenuButtonView>();
  offer.button = button;
  button.Object().Add<GuardedGroup>();  // appears below a finger that taps to go on
  offer.secondsBeforeFlight = 0;
  offer.fillText = *button.Object().FindAllBelow<Label>().front();
  Picture& video =
      kit::AddPicture(button.Area(), "Video", Layout::At({1, 1}, {92, 92}, {-16, -28}), "icons/clapper-board!");
  video.Place().SetLocalRotation(Rotation::Euler(0, 0, -8));
  view.paintBucketInMainMenuButtonView = offer;
}

// A line below the header of the very last country.
class WorldLine : public Component {
 public:
  Ref<Label> text;

 private:
  void OnEnabled() override {
    const auto world = WorldV3Controller::Instance();
    text->Object().SetActive(world && world->IsInWorldCompletedMode());
  }
};

void AddWorldLine(Rect& header) {
  WorldLine& line = header.Object().Add<WorldLine>();
  line.text = kit::AddText(header, "World", Layout::Bottom({940, 100}, -104), kit::Title(64, Hue::Lagoon),
                           Say("WORLD_COMPLETED"));
}

void AddHeader(WorldV3CountryFillScreen& view, Rect& safe) {
  view.countryTitle = kit::AddText(safe, "Country name", Layout::Top({1000, 130}, 218), kit::Headline(104));
  view.header = safe.AddPanel("Completed", Layout::Bottom({860, 180}, 340));
  TextStyle completed = kit::Gold(120);
  completed.arch = 2100;
  view.headerText = kit::AddText(*view.header, "Text", Layout::Fill(), completed, "", kit::GoldTop);
  AddWorldLine(*view.header);
  view.countryFlag = safe.AddChild<Picture>("Flag", Layout::Top({200, 150}, 46));
  view.countryFlag->SetRounding(26);
  view.countryFlag->SetPaper(9);
}

CountryMilestonesCountryFillScreen::Purse AddPurse(Rect& safe, const Layout& layout, const char* sprite) {
  Label& amount = kit::AddPurse(safe, "Purse", layout, sprite);
  Rect& place = *amount.Place().Parent()->Get<Rect>();
  return {place, place.Object().FindBelow<Picture>(), amount};
}
}  // namespace

WorldV3CountryFillScreen& AddFillScreen(Scene& scene, bool hasGifts) {
  GameObject& object = scene.AddObject("Country fill screen");
  object.SetActive(false);
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(60);
  canvas.SetLeastHeight(1920);
  Rect& screen = canvas.Area();
  object.Add<FillingPlace>();  // added before the screen, which adds a flag to the country
  CountryMilestonesCountryFillScreen* const withGifts =
      hasGifts ? &object.Add<CountryMilestonesCountryFillScreen>() : nullptr;
  WorldV3CountryFillScreen& view = withGifts ? *withGifts : object.Add<WorldV3CountryFillScreen>();
  view.canBeHurried = true;
  view.secondsToGoOn = 2;
  view.secondsToConfetti = 0.7f;
  view.secondsToCelebrate = 1.4f;
  view.headerGrowsFrom = 0;
  AddGround(screen);
  view.tapButton = screen.AddChild<Button>("Continue", Layout::Fill());
  AddCountry(view, screen, hasGifts);
  Rect& safe = canvas.SafeArea();
  AddHeader(view, safe);
  AddPoints(view, safe);
  AddOpponent(view, safe);
  AddBucket(view, safe);
  view.tapToContinue = kit::AddText(safe, "Tap to continue", Layout::Bottom({900, 80}, 70), kit::Title(50, Hue::Lagoon),
                                    Say("TAP_TO_CONTINUE"));
  if (withGifts) {
    withGifts->fillsBar = true;
    withGifts->secondsToGrow = 0;
    withGifts->secondsToOffer = 0.5f;
    withGifts->fillIndicatorView = AddFillIndicator(view.countryFillView->Area());
    withGifts->coins = AddPurse(safe, Layout::TopLeft({290, 72}, {50, 80}), "icons/coin");
    withGifts->gems = AddPurse(safe, Layout::TopRight({236, 72}, {50, 80}), "icons/gem-stone");
  }
  view.gameplayFillParticles = screen.AddChild<Emitter>("Paint", Layout::Fill());
  view.paintBucketInMainMenuButtonView->paintBucketParent =
      kit::AddPicture(screen, "Flying bucket", Layout::Center({170, 170}), "icons/bucket!").Area();
  if (withGifts) withGifts->prizeFly = AddCurrencyFly(screen);
  view.countryCompleteConfetti = screen.AddChild<Confetti>("Confetti", Layout::Center({10, 10}));
  view.sound = object.Add<Sound>();
  Picture& blocker = screen.AddChild<Picture>("Blocker", Layout::Fill());
  blocker.SetColor(Color::Clear);
  blocker.SetTakesTouches(true);
  view.blocker = blocker.Object();
  return view;
}

}  // namespace scenes
