#pragma once
#include <string>

#include "game/common/Game.h"

namespace engine {
struct Hue;
struct Layout;
class Scenes;
class Templates;
}  // namespace engine
namespace game {
class RaidNotificationPopup;
}

namespace scenes {

void AddMasterMode(engine::Scenes& list, engine::Templates& templates);  // "VortelTower" and its templates
void AddRewardDisks(engine::Templates& list);  // "Luck disk", with the wheel, and "Skill disk"

// Shows a rival's face, name and a text. Can be tapped.
game::RaidNotificationPopup& AddRivalCard(engine::Rect& parent, const std::string& name, const engine::Layout& layout,
                                          const engine::Hue& hue);

}  // namespace scenes
