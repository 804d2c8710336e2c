#pragma once
#include "game/common/Game.h"

namespace game {
class GameplayHudController;
class MissionsDatas;
}  // namespace game

namespace scenes {

game::MissionsDatas& AllMissions();  // from assets/tables/missions.json, which the first call reads

// Missions and boosters in the gameplay scene: first add the managers, and once the HUD exists, their displays.
void AddMissionManagers(engine::GameObject& managers);
void AddMissionHud(engine::Scene& scene, engine::GameObject& managers, game::GameplayHudController& hud);
void AddBoosterHud(engine::GameObject& managers, engine::Rect& screen);

}  // namespace scenes
