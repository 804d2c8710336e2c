/*
 * Builds the settings popup and registers it under its request. Build lays out the panel from both
 * ends: the switches hang from its top, the links and small labels stand on its bottom.
 * SettingsSimpler sits on the panel and gets the controls, while SimplerPopupView sits on the
 * popup's root and refers to it.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/home/settings/SettingsSimpler.h"
#include "game/home/settings/SimplerPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupTransition.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {

void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  kit::AddBackground(screen);
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 904}), Say("SETTINGS"));
  SettingsSimpler& settings = panel.Object().Add<SettingsSimpler>();
  settings.soundButton =
      kit::AddSwitch(panel, "Sound", Layout::Top({792, 144}, 118), Hue::Lagoon, "glyphs/speaker-high", Say("SOUND"));
  settings.hapticsButton =
      kit::AddSwitch(panel, "Vibration", Layout::Top({792, 144}, 286), Hue::Mango, "glyphs/vibrate", Say("VIBRATION"));
  // AddSwitch returns only the switch. The row is its parent, and the icon is the Picture found
  // below that row, so both lookups depend on how the kit nests a row.
  settings.soundRow = settings.soundButton->Place().Parent()->Get<Rect>();
  settings.soundIcon = settings.soundRow->FindBelow<Picture>();
  // This is the glyph that the row was created with, so the two must be changed together.
  settings.soundIconEnabled = "glyphs/speaker-high";
  settings.soundIconDisabled = "glyphs/speaker-slash";
  settings.hapticsRow = settings.hapticsButton->Place().Parent()->Get<Rect>();
  settings.hapticsIcon = settings.hapticsRow->FindBelow<Picture>();
  settings.hapticsIconEnabled = "glyphs/vibrate";
  settings.hapticsIconDisabled = "glyphs/device-mobile-slash";
  settings.profileButton =
      kit::AddButton(panel, "Profile", Layout::Bottom({786, 118}, 306), Hue::Milk, Say("PROFILE_LINK"), "glyphs/user");
  // Two links of 378 centred at -204 and 204 reach from -393 to 393 with a gap of 30, which is as
  // wide as the profile button of 786.
  const auto addLink = [&panel](const char* name, float x, const char* text, const char* glyph) -> Button& {
    return kit::AddButton(panel, name, Layout::At({0.5f, 0}, {378, 118}, {x, 162}), Hue::Milk, Say(text), glyph);
  };
  settings.needHelpButton = addLink("Support", -204, "SUPPORT", "glyphs/question");
  settings.gdprButton = addLink("Privacy", 204, "PRIVACY", "glyphs/shield");
  // The player's line below takes 46 to 86 from the bottom, so this one starts just above it.
  settings.versionLabel = kit::AddText(panel, "Version", Layout::Bottom({700, 40}, 88), kit::Note(), "", kit::Muted);
  settings.playerId = kit::AddText(panel, "Player", Layout::Bottom({700, 40}, 46), kit::Note(), "", kit::Muted);
  settings.closeButton = kit::AddCloseButton(panel);

  SimplerPopupView& view = object.Add<SimplerPopupView>();
  view.settings = settings;
  PopupTransition& transition = object.Add<PopupTransition>();
  transition.target = panel.Place();
  transition.duration = 0.18f;
}
}  // namespace

void AddSettingsPopup(Templates& templates) { templates.Add(GamePopupRequests::Settings, Build); }

}  // namespace scenes
