/*
 * Builds two offer popups, one for a bonus level and one for a boss level, from one shared layout.
 * AddExoticLevelPopups registers a builder for each request; the builder picks texts, picture, hue
 * and prize and hands them to Build, which leaves the two buttons in an ExoticLevelOffer. Nothing
 * here reacts to a press.
 */
#include "scenes/home/bonusandbosslevels/ExoticLevelPopups.h"

#include "engine/scene/Template.h"
#include "game/common/config/ModeConfigs.h"
#include "game/levels/Prizes.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

static void Build(GameObject& object, const char* title, const char* text, const char* picture, const Hue& hue,
                  int prize) {
  Rect& screen = kit::AddPopup(object);
  Rect& panel = kit::AddPanel(screen, "Offer", Layout::Center({900, 1120}), Say(title), hue);
  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 440}, 104), hue);
  kit::AddPicture(stage, "Picture", Layout::Center({350, 350}), picture);
  kit::AddText(stage, "Prize", Layout::Center({500, 120}, {0, -146}), kit::Gold(96),
               Format("+{}<sprite name=\"icons/coin!\">", prize), kit::GoldTop);
  kit::AddText(panel, "Text", Layout::Top({760, 140}, 578), kit::Lines(50), Say(text), kit::Soft);
  ExoticLevelOffer& offer = screen.Object().Add<ExoticLevelOffer>();
  offer.play = kit::AddButton(panel, "Play bonus", Layout::Bottom({560, 156}, 208), Hue::Mango, Say("PLAY"));
  offer.skip = kit::AddButton(panel, "Skip", Layout::Bottom({460, 112}, 66), Hue::Milk, Say("NO_THANKS"));
  // Needs a BoundPopupView on the object by now, so this can't move above kit::AddPopup. Going
  // back counts as declining the offer.
  object.Get<BoundPopupView>()->backButton = offer.skip;
  kit::Breathe(*offer.play);
}

void AddExoticLevelPopups(Templates& templates) {
  templates.Add(GamePopupRequests::BonusLevel, [](GameObject& object) {
    Build(object, "BONUS_LEVEL", "BONUS_LEVEL_TEXT", "icons/wrapped-gift!", Hue::Leaf, Prizes::Bonus());
  });
  templates.Add(GamePopupRequests::BossLevel, [](GameObject& object) {
    const KWZLifeSystemConfig& lives = Config<KWZLifeSystemConfig>();
    // The text is passed no number, so the one for three lives fits only if lives are enabled for
    // bosses and start at exactly 3; with 2 or 5 the plain text is used.
    const bool hasThree = lives.EnabledForBOSS && lives.StartLives == 3;
    Build(object, "BOSS_LEVEL", hasThree ? "BOSS_LEVEL_TEXT" : "BOSS_LEVEL_PLAIN_TEXT", "icons/skull-and-crossbones!",
          Hue::Coral, Prizes::Boss());
  });
}

}  // namespace scenes
