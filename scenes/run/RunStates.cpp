#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/platform/States.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/DynamicDifficulty.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/MainCamera.h"
#include "game/save/CurrencyManager.h"
#include "scenes/run/RunTemplates.h"

namespace scenes {
using namespace game;

// Adds a state that reads a value of the ball; 0 without a ball.
template <class Read>
static void AddOfBall(const char* name, Read read) {
  States::Add(name, [read] {
    const Ref<mc> ball = mc::Instance();
    return ball ? read(*ball) : decltype(read(*ball))();
  });
}

void AddRunStates() {
  States::Add("phase", [] {
    const Ref<FSMManager> phases = FSMManager::Instance();
    return phases ? NameOf(phases->CurrentPhase) : "none";
  });
  States::Add("leveltype", [] { return NameOf(LevelManager::CurrentType()); });
  States::Add("level", [] { return Base::levelNumber(); });
  // In steps; positive values are easier.
  States::Add("difficulty", [] { return DynamicDifficulty::Current().assist; });
  States::Add("attempt", [] {  // increases while the same scene is used for several levels
    const Ref<GameManager> manager = GameManager::Instance();
    return manager ? manager->AttemptGeneration() : 0;
  });
  States::Add("rings", [] { return Base::PlatformCount(); });
  States::Add("coins", [] { return CurrencyManager::GetCurrency(); });
  States::Add("gems", [] {  // collected in a mission
    const Ref<MissionsManager> missions = MissionsManager::Instance();
    return missions ? missions->GetMissionLevelScreenManager()->GetCurrentCollectibleCount() : 0;
  });
  States::Add("timescale", [] { return Clock::IsPaused() ? 0 : Clock::TimeScale(); });
  States::Add("camera.yaw",
              [] { return MainCamera::Instance() ? MainCamera::Instance()->Place().Rotation().ToEuler().y : 0.0f; });
  States::Add("camera.view", [] {  // how many degrees the camera sees from top to bottom
    const Ref<MainCamera> camera = MainCamera::Instance();
    return camera && camera->GameplayCamera() ? camera->GameplayCamera()->FieldOfView() : 0.0f;
  });
  States::Add("skin", [] {
    const Ref<BallDresser> skins = BallDresser::Instance();
    return skins ? skins->currentSkin : -1;
  });
  AddOfBall("score", [](const mc&) { return mc::Score(); });
  AddOfBall("best", [](const mc& ball) { return ball.BestScore(); });
  AddOfBall("ring", [](const mc& ball) { return ball.currentPlatformId; });
  AddOfBall("combo", [](const mc& ball) { return ball.scoreInRow; });
  AddOfBall("fever", [](const mc& ball) { return ball.IsInAnyBoost() ? 1 : 0; });
  AddOfBall("ball.x", [](const mc& ball) { return ball.Place().Position().x; });
  AddOfBall("ball.y", [](const mc& ball) { return ball.Place().Position().y; });
  AddOfBall("ball.z", [](const mc& ball) { return ball.Place().Position().z; });
  AddOfBall("ball.speed", [](const mc& ball) { return ball.m_rigidbody().Velocity().y; });
  AddOfBall("ball.yaw", [](const mc& ball) { return ball.Place().Rotation().ToEuler().y; });
}

}  // namespace scenes
