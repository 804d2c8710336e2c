/*
 * Builds the popup that offers the boosters over the level: a row of three bubbles, each with its
 * picture, count, state icons and a plate of text, and a cross to decline. Build makes the screen
 * and hands its parts to BoosterMobView, while AddBubble does the same for each
 * BoosterBubbleButton. The code here just lays out and connects these parts; the components get
 * references to them and run them later.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/widgets/RVLoadingSprite.h"
#include "game/run/boosters/BoosterBubbleButton.h"
#include "game/run/boosters/BoosterMobView.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;
using BoosterType = BoostersManager::BoosterType;

namespace {
struct Bubble {
  BoosterType type;
  const char* name;
  const Hue& hue;
};
// The order here is the order on the screen, from left to right. `name` is both the name of the
// button's object and the key of its text.
const Bubble bubbles[] = {{BoosterType::Shield, "BOOSTER_SHIELD", Hue::Lagoon},
                          {BoosterType::Fever, "BOOSTER_FEVER", Hue::Coral},
                          {BoosterType::MidasHand, "BOOSTER_MIDASHAND", Hue::Grape}};

// Background for texts that must be readable over every tower.
void PaintPlate(Brush& brush, Vec2 size) {
  const Hue& milk = Hue::Milk;
  constexpr float lip = 8, rounding = 36;
  Moulded(brush).Shadow({0, -8}, size, rounding, 12, kit::Ink.WithAlpha(0.3f));
  brush.Box({}, size - Vec2{0, lip}, {.top = milk.lip, .bottom = milk.lip, .rounding = rounding});
  // Drawn over the first box but shifted by `lip`, so a strip 8 units high of the darker box stays
  // visible as an edge.
  brush.Box({0, lip}, size, {.top = milk.top, .bottom = milk.bottom, .rounding = rounding});
}

void AddBubble(Rect& row, const Bubble& what, float x) {
  const Layout place = Layout::Center({204, 204}, {x, 0});
  Button& button = kit::AddRoundButton(row, what.name, place, what.hue, BoostersManager::PictureOf(what.type));
  BoosterBubbleButton& bubble = button.Object().Add<BoosterBubbleButton>();
  bubble.boosterType = what.type;
  bubble.tellsAtOnce = bubble.keepsLock = false;
  // Looked up before the badge and the icons are added below the button, so that the search cannot
  // find one of those instead.
  bubble.picture = button.Object().FindBelow<Picture>();
  Rect& area = button.Area();
  bubble.counter = kit::AddCount(area, "Badge", Layout::TopRight({68, 68}, {-6, -6}));
  // The badge is the parent of the number: switching it off hides both.
  bubble.counterBadge = bubble.counter->Place().Parent()->Object();
  // The video icon and the lock share this corner and overlap the count, so just one of the three
  // can be seen properly at a time.
  const Layout corner = Layout::TopRight({84, 84}, {-12, -12});
  bubble.rvIcon = kit::AddPicture(area, "Video", corner, "icons/clapper-board!").Object();
  bubble.loading = bubble.rvIcon->Add<RVLoadingSprite>();
  bubble.loading->colorOnGrey = kit::Soft;
  bubble.loading->buttonRV = button;
  bubble.lockIcon = kit::AddPicture(area, "Lock", corner, "icons/locked!").Object();
  Rect& words = area.AddPanel("Words", Layout::Bottom({296, 156}, -168));
  kit::AddGround(words, PaintPlate);
  Button& plate = words.Object().Add<Button>();  // a tap on the text works like a tap on its bubble
  // Passes the press on, so the bubble reacts as if it were held itself. Raising the event by hand
  // would bypass the button's own state, hence the test, here and for the click.
  plate.HeldChanged.Add(&button, [&button](bool isHeld) {
    if (button.IsInteractable()) button.HeldChanged.Raise(isHeld);
  });
  plate.Clicked.Add(&button, [&button] {
    if (button.IsInteractable()) button.Clicked.Raise();
  });
  kit::AddText(words, "Name", Layout::Top({268, 50}, 12), kit::Plain(40), Say(what.name), kit::Ink);
  kit::AddText(words, "Effect", Layout::Bottom({268, 80}, 12), kit::Note(32), BoostersManager::WhatItDoes(what.type),
               kit::Soft);
  // The tip has a panel of its own so that it can be switched on and off as a whole.
  Rect& tip = area.AddPanel("Tip", Layout::Fill());
  kit::AddTip(tip, "Empty", Layout::Top({430, 84}, -84), Say("BOOSTER_EMPTY"));
  bubble.tooltipObject = tip.Object();
}

void Build(GameObject& object) {
  Rect& screen = kit::AddPopup(object);
  BoosterMobView& view = screen.Object().Add<BoosterMobView>();
  Picture& shade = screen.AddChild<Picture>("Shade", Layout::Fill());
  view.backgroundGradient = shade;
  view.shadeToAnswer = 0.6f;
  view.shadeToSkip = 0;  // does not darken the first rings
  Rect& row = screen.AddPanel("Boosters", Layout::Bottom({1000, 204}, 328));
  kit::AddText(row, "Title", Layout::Top({800, 80}, -172), kit::Title(64), Say("BOOSTERS"));
  // Places the middles at -310, 0 and 310. The text plates are 296 wide and set this distance: 14
  // units remain between neighbours, and wider plates would soon touch.
  float x = -310;
  for (const Bubble& bubble : bubbles) {
    AddBubble(row, bubble, x);
    x += 310;
  }
  view.noThanksButton = kit::AddRoundButton(screen, "Close", Layout::Bottom({108, 108}, 38), Hue::Milk, "glyphs/x");
  // The cross declines, closes and answers the back action, so these ways out behave alike.
  view.closeButton = view.noThanksButton;
  object.Get<BoundPopupView>()->backButton = view.noThanksButton;
}
}  // namespace

// AddBoosterManagers binds the same request name to the manager's view; the two must agree.
void AddBoosterPopup(Templates& templates) { templates.Add(GamePopupRequests::Boosters, Build); }

}  // namespace scenes
