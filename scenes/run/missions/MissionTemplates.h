#pragma once
#include "game/common/Game.h"

namespace game {
class GameplayHudController;
class MissionsDatas;
class SingularMissionsConfiguration;
}  // namespace game

namespace scenes {

// The first call of each reads its table.
game::MissionsDatas& AllMissions();  // missions with a level of their own, from "tables/missions.json"
game::SingularMissionsConfiguration& SmallMissions();  // from "tables/smallmissions.json"

// Missions and boosters in the gameplay scene: first add the managers, and once the HUD exists, their displays.
void AddMissionManagers(engine::GameObject& managers);
void AddMissionHud(engine::Scene& scene, engine::GameObject& managers, game::GameplayHudController& hud);
void AddBoosterHud(engine::GameObject& managers, engine::Rect& screen);

}  // namespace scenes
