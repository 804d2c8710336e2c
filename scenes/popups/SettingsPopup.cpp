/*
 * Registers the settings popup. Build makes a panel with two switches, two buttons, a version line
 * and a close button, and stores each of them in the SettingsSimpler on the panel. The popup's
 * root carries the SimplerPopupView, which refers to those settings, and the transition. What the
 * controls do is not decided here.
 */
#include "scenes/popups/SettingsPopup.h"

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/ui/LocalizationManager.h"
#include "game/ui/PopupTransition.h"
#include "game/ui/SettingsSimpler.h"
#include "game/ui/SimplerPopupView.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {

// A coloured tile with a white picture, its name, and a switch.
Toggle& AddSwitch(Rect& panel, const char* name, float top, const Hue& hue, const char* glyph,
                  const std::string& text) {
  Rect& row = kit::AddRow(panel, name, Layout::Top({792, 144}, top));
  Drawing& tile = row.AddChild<Drawing>("Tile", Layout::At({0, 0.5f}, {100, 104}, {32, 0}));
  // The painter runs later and keeps a reference to the hue, so callers must pass one that
  // outlives the popup, such as the shared Hue::Lagoon, and not a temporary.
  tile.SetPainter([&hue](Brush& brush, Vec2 size) { Moulded(brush).Button({}, size, hue); });
  kit::AddPicture(tile.Area(), "Icon", Layout::Center({62, 62}, {0, 5}), glyph);
  TextStyle style = kit::Plain(58);
  style.align.x = 0;
  kit::AddText(row, "Text", Layout::At({0, 0.5f}, {430, 100}, {168, 0}), style, text, kit::Ink);
  return row.AddChild<Toggle>("Switch", Layout::At({1, 0.5f}, {152, 84}, {28, 0}));
}

void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 760}), LocalizationManager::GetString("SETTINGS"));
  SettingsSimpler& settings = panel.Object().Add<SettingsSimpler>();
  settings.m_soundButton =
      AddSwitch(panel, "Sound", 118, Hue::Lagoon, "glyphs/speaker-high", LocalizationManager::GetString("SOUND"));
  // The rows are 144 high: the first ends at 118 + 144 = 262, which leaves 24 before this one.
  // This one ends at 430, 50 above the buttons.
  settings.m_hapticsButton =
      AddSwitch(panel, "Vibration", 286, Hue::Mango, "glyphs/vibrate", LocalizationManager::GetString("VIBRATION"));
  settings.m_needHelpButton = kit::AddButton(panel, "Support", Layout::Top({378, 118}, 480), Hue::Milk,
                                             LocalizationManager::GetString("SUPPORT"), "glyphs/question");
  settings.m_gdprButton = kit::AddButton(panel, "Privacy", Layout::Top({378, 118}, 480), Hue::Milk,
                                         LocalizationManager::GetString("PRIVACY"), "glyphs/shield");
  // Layout::Top centres both buttons, so they are moved apart here. Each is 378 wide, so 204 to
  // either side leaves 30 between them. The -480 repeats the 480 of their layouts with the other
  // sign; change them together.
  settings.m_needHelpButton->Area().SetPosition({-204, -480});
  settings.m_gdprButton->Area().SetPosition({204, -480});
  settings.m_versionLabel = kit::AddText(panel, "Version", Layout::Bottom({700, 50}, 64), kit::Note(), "", kit::Muted);
  // Anchored by its middle to the panel's upper right corner. Half of 112 is 56, so with the shift
  // of 26 the button stands out by 30 on both sides.
  settings.m_closeButton = kit::AddRoundButton(panel, "Close", {{1, 1}, {1, 1}, {0.5f, 0.5f}, {-26, -26}, {112, 112}},
                                               Hue::Coral, "glyphs/x");

  SimplerPopupView& view = object.Add<SimplerPopupView>();
  view.settings = settings;
  PopupTransition& transition = object.Add<PopupTransition>();
  // Only the panel is the target, not the screen around it.
  transition.target = panel.Place();
}
}  // namespace

void AddSettingsPopup(Templates& templates) { templates.Add("Settings popup", Build); }

}  // namespace scenes
