#include "game/run/chestroom/ChestRoomABManager.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/Objects.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/pickups/PickUpPlace.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"

namespace game {

void ChestRoomABManager::OnStart() {
  EndlessGenerator::OnStateChanged.Add(this, [this] {
    if (!EndlessGenerator::IsActive()) return;
    SuspendForLevelTransition();  // an endless tower is never won, so its key would not count
    Show(ribbon, false);
  });
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) {
    if (phase == GamePhase::BONUSEND) Show(ribbon, false);  // the key can no longer be taken
  });
  PrepareForNewLevel();
  CompleteLevelPreparation();
}

void ChestRoomABManager::SuspendForLevelTransition() {
  transitionSuspended_ = true;
  pending_.Stop();
}

void ChestRoomABManager::PrepareForNewLevel() {
  SuspendForLevelTransition();
  ChestRoomKeysManager::DiscardPendingKeys();
  preparationCompleted_ = false;
  canSpawn = true;
  spawnPos = 0;
  spawnPosFrom = 1;
  spawnPosTo = 5;
  Show(ribbon, false);
  Show(checkMark, false);
}

void ChestRoomABManager::CompleteLevelPreparation() {
  if (preparationCompleted_) return;
  transitionSuspended_ = false;
  preparationCompleted_ = true;
  const Ref<ChestRoomKeysManager> keys = ChestRoomKeysManager::Instance();
  if (!keys || !keys->ShouldSpawnKey(Base::currentLevel())) return;
  // The delay keeps the key out of a scene that is prewarming. OnStart calls this function even then, but the scene is
  // suspended at the end of the same frame, which stops the delayed call.
  pending_ = CallAfter(this, Seconds(0.5), [this] { SpawnKey(); });
}

// Chooses a ring of the range at random, and moves the range down for the next key. The last two rings get no key.
std::optional<int> ChestRoomABManager::FindSpot(int rings) {
  const int lowest = rings - 2;
  std::optional<int> spot;
  while (canSpawn && !spot) {
    const int end = std::min(spawnPosTo, lowest);
    const int from = std::max(spawnPosFrom, spawnPos + 1);
    if (from < end) spot = Random::Shared().Between(from, end);
    spawnPosFrom = std::min(spawnPosFrom + spawnRange, rings - spawnRange - 1);
    spawnPosTo += spawnRange;
    canSpawn = spawnRange > 0 && spawnPosTo <= lowest;
    spawnPosTo = std::min(spawnPosTo, lowest);
  }
  return spot;
}

Ref<GameObject> ChestRoomABManager::SpawnKey() {
  const Ref<LevelManager> level = LevelManager::Instance();
  if (transitionSuspended_ || !level || level->isBonus || level->levelType != LevelType::NORMAL ||
      LevelChoice::Mission() != MissionChoice::None) {
    return nullptr;
  }
  const std::optional<int> spot = FindSpot(Base::PlatformCount());
  if (!spot) return nullptr;
  spawnPos = *spot;
  const Ref<GameObject> placed = PutOverRing(key, spawnPos);
  if (placed) Show(ribbon, true);
  return placed;
}

void ChestRoomABManager::HideRibbon() {
  if (transitionSuspended_) return;
  Show(checkMark, true);
  pending_ = CallAfter(this, Seconds(0.5), [this] { Show(ribbon, false); });
}

}  // namespace game
