/*
 * Registers the popup in which the player picks a booster. Build lays out a shade, a row with a
 * title and the close button, and AddBubble fills the row from the table of bubbles. Each bubble
 * carries its own BoosterBubbleButton with references to its parts, while BoosterMobView on the
 * screen holds what concerns the popup as a whole.
 */
#include "scenes/popups/BoosterPopup.h"

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/meta/saga/run/BoosterBubbleButton.h"
#include "game/meta/saga/run/BoosterMobView.h"
#include "game/ui/popups/BoundPopupView.h"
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
// The order here is the order from left to right. The name serves both as the object's name and as
// the key of the text.
const Bubble bubbles[] = {{BoosterType::Shield, "BOOSTER_SHIELD", Hue::Lagoon},
                          {BoosterType::Fever, "BOOSTER_FEVER", Hue::Coral},
                          {BoosterType::MidasHand, "BOOSTER_MIDASHAND", Hue::Grape}};

void AddBubble(Rect& row, const Bubble& what, float x) {
  const Layout place = Layout::Center({204, 204}, {x, 0});
  Button& button = kit::AddRoundButton(row, what.name, place, what.hue, BoostersManager::PictureOf(what.type));
  BoosterBubbleButton& bubble = button.Object().Add<BoosterBubbleButton>();
  bubble.boosterType = what.type;
  bubble.tellsAtOnce = bubble.keepsLock = false;
  // Searched for before the video and lock pictures are added below, so neither of them can be
  // found instead.
  bubble.picture = button.Object().FindBelow<Picture>();
  Rect& area = button.Area();
  bubble.counter = kit::AddCount(area, "Badge", Layout::TopRight({68, 68}, {-6, -6}));
  bubble.counterBadge = bubble.counter->Place().Parent()->Object();
  // The video and the lock share one corner, so they would cover each other if both were shown.
  const Layout corner = Layout::TopRight({84, 84}, {-12, -12});
  bubble.rvIcon = kit::AddPicture(area, "Video", corner, "icons/clapper-board!").Object();
  bubble.lockIcon = kit::AddPicture(area, "Lock", corner, "icons/locked!").Object();
  // Negative offsets place the texts below the bubble: the name takes 10 to 66 units under it, the
  // effect 70 to 158. A taller name needs a lower effect.
  kit::AddText(area, "Name", Layout::Bottom({290, 56}, -66), kit::Title(40), Say(what.name));
  TextStyle effect = kit::Title(36);
  effect.wraps = true;
  effect.align.y = 1;  // one line stands as high as the first of two
  kit::AddText(area, "Effect", Layout::Bottom({272, 88}, -158), effect, BoostersManager::WhatItDoes(what.type));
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
  view.shadeToSkip = 0;  // the first rings are seen as they are
  Rect& row = screen.AddPanel("Boosters", Layout::Bottom({1000, 204}, 328));
  kit::AddText(row, "Title", Layout::Top({800, 80}, -172), kit::Title(64), Say("BOOSTERS"));
  // The middles lie at -310, 0 and 310. The names are 290 wide, which leaves 20 between them; a
  // fourth bubble would need a smaller step.
  float x = -310;
  for (const Bubble& bubble : bubbles) {
    AddBubble(row, bubble, x);
    x += 310;
  }
  view.noThanksButton = kit::AddRoundButton(screen, "Close", Layout::Bottom({92, 92}, 50), Hue::Milk, "glyphs/x");
  view.closeButton = view.noThanksButton;
  // The close button also answers the back command. No line here adds the BoundPopupView, so this
  // relies on kit::AddPopup having put one on the object.
  object.Get<BoundPopupView>()->backButton = view.noThanksButton;
}
}  // namespace

void AddBoosterPopup(Templates& templates) { templates.Add("Booster popup", Build); }

}  // namespace scenes
