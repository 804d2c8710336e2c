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

// The missions in the gameplay scene. Add the managers first, and their HUD once that of the run exists.
void AddMissionManagers(engine::GameObject& managers);
void AddMissionHud(engine::Scene& scene, engine::GameObject& managers, game::GameplayHudController& hud);

}  // namespace scenes
