#pragma once
#include "game/Game.h"

namespace game {
class GameplayHudController;
class MissionsDatas;
}  // namespace game

namespace scenes {

game::MissionsDatas& AllMissions();  // from assets/tables/missions.json

// Missions and boosters in the gameplay scene: first what manages them, and when the HUD is there what is seen of them.
void AddMissionManagers(engine::GameObject& managers);
void AddMissionHud(engine::Scene& scene, engine::GameObject& managers, game::GameplayHudController& hud);
void AddBoosterHud(engine::GameObject& managers, engine::Rect& screen);

}  // namespace scenes
