#include "game/run/tower/EndlessGenerator.h"

#include <cmath>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/physics/Body.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/levels/LevelDataBuilder.h"
#include "game/levels/PlatformData.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/ball/mc.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/hud/UI.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessModeSettings.h"
#include "game/run/tower/LevelGenerator.h"
#include "game/run/tower/MainCamera.h"
#include "game/run/tower/colorSchemen.h"

namespace game {

bool EndlessGenerator::IsSelected() {
  const Ref<UI> ui = UI::Instance();
  const Ref<PreStartScreen> screen = ui ? ui->preStartScreen : nullptr;
  return screen && screen->IsEndlessSelected() && LevelChoice::Type() == LevelType::NORMAL;
}

void EndlessGenerator::OnEnabled() { OnStateChanged.Add(this, &EndlessGenerator::RefreshColours); }
void EndlessGenerator::OnDisabled() { OnStateChanged.Remove(this, &EndlessGenerator::RefreshColours); }
void EndlessGenerator::OnDestroyed() { isRunning_ = isActive = false; }

void EndlessGenerator::RefreshColours() {
  if (isActive) return;
  if (const Ref<colorSchemen> colours = Expected<colorSchemen>()) colours->ApplyCurrentColorScheme();
}

void EndlessGenerator::SetPreStartCamera() {
  const Ref<MainCamera> camera = MainCamera::Instance();
  if (camera && settings) {
    camera->SetCameraBaseRotationAndPosition(settings->CameraInitialPositon, settings->CameraInitialAngle);
  }
}

void EndlessGenerator::SuspendForLevelTransition() {
  isRunning_ = false;
  StopRoutines();
}

void EndlessGenerator::PrepareForNewLevel() {
  SuspendForLevelTransition();
  isActive = false;
  level = 1;
  lastPlatformLevelSwitch_ = currentBatchId_ = currentLevelId_ = currentLevelPlatformsId_ = 0;
  lastSpawnPosition_ = LevelDataBuilder::StartY();
}

void EndlessGenerator::Run() {
  const Ref<Base> tower = Base::Instance();
  const bool hasLevels = settings && !settings->GetLevelsScriptableObject(0).empty();
  if (!hasLevels || !tower)
    return LogError("The endless tower cannot start: it has no {}.", tower ? "levels" : "trunk");
  PrepareForNewLevel();
  if (const Ref<mc> ball = Expected<mc>()) ball->scoreInRow = 0;
  tower->ClearLevel();
  ChooseLevel();
  isRunning_ = isActive = true;
  OnStateChanged.Raise();
}

void EndlessGenerator::ChooseLevel() {
  const auto& levels = settings->GetLevelsScriptableObject(currentBatchId_);
  currentLevelId_ = Random::Shared().Below(static_cast<int>(levels.size()));
  currentLevelPlatformsId_ = 0;
  LogInfo("--- new endless level: {}/{}", currentBatchId_, currentLevelId_);
}

void EndlessGenerator::OnFrame() {
  const Ref<mc> ball = mc::Instance();
  if (!isRunning_ || !ball) return;
  const int passed = ball->currentPlatformId - lastPlatformLevelSwitch_;
  const bool rises = ball->m_rigidbody().Velocity().y > 0;
  if (Config<EndlessModeConfig>().ColorSwitch && passed > settings->levelSwitchPlatformsCount && rises) ChangeColours();
  if (!isRunning_) return;  // a subscriber has ended the run
  if (std::abs(lastSpawnPosition_ - ball->Place().Position().y) < deltaYSpawn) SpawnPlatform();
}

void EndlessGenerator::ChangeColours() {
  ++level;
  lastPlatformLevelSwitch_ = mc::Instance()->currentPlatformId;
  if (const Ref<colorSchemen> colours = Expected<colorSchemen>()) colours->ApplyRandomColorScheme();
  OnEndlessLevelIncrease.Raise();
}

const PlatformData* EndlessGenerator::NextPlatform() {
  bool isLast = false;
  const PlatformData* const platform =
      settings->GetPlatformData(currentBatchId_, currentLevelId_, currentLevelPlatformsId_, isLast);
  if (isLast) {
    ++currentBatchId_;
    ChooseLevel();
  } else {
    ++currentLevelPlatformsId_;
  }
  return platform;
}

void EndlessGenerator::SpawnPlatform() {
  const Ref<Base> tower = Base::Instance();
  const Ref<LevelGenerator> rings = LevelGenerator::Instance();
  const int batch = currentBatchId_;
  const PlatformData* const platform = NextPlatform();
  const Template prefab = platform && rings ? rings->TryGetPlatformPrefab(*platform) : Template();
  if (!prefab || !tower) return LogError("The endless tower lacks a ring of batch {}.", batch);
  const Transform& trunk = tower->Place();
  const Pose pose{.position = trunk.ToLocal({0, lastSpawnPosition_, 0}),
                  .rotation = trunk.Rotation().Inverse() * Rotation::Yaw(platform->platformAngle)};
  tower->platforms.push_back(prefab.Copy(tower->Place(), pose));
  tower->ClearBrokenPieces();
  lastSpawnPosition_ += platform->GetOffset();
}

}  // namespace game
