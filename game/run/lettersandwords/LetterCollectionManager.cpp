#include "game/run/lettersandwords/LetterCollectionManager.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/run/pickups/PickUpPlace.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"

namespace game {

void LetterCollectionManager::OnStart() {
  KnownFromStart::OnStart();
  EndlessGenerator::OnStateChanged.Add(this, [this] {
    if (EndlessGenerator::IsActive()) SuspendForLevelTransition();  // an endless tower is never won; its letter is lost
  });
  PrepareForNewLevel();
  CompleteLevelPreparation();
}

void LetterCollectionManager::SuspendForLevelTransition() {
  transitionSuspended_ = true;
  pending_.Stop();
  LetterCollectionController::DiscardPendingLetter();  // a win has counted its letter already
}

void LetterCollectionManager::PrepareForNewLevel() {
  SuspendForLevelTransition();
  preparationCompleted_ = false;
  canSpawn = true;
  spawnPos = 0;
  spawnPosFrom = 2;
  spawnPosTo = 10;
}

void LetterCollectionManager::LevelWon() { LetterCollectionController::CommitPendingLetter(); }

void LetterCollectionManager::CompleteLevelPreparation() {
  if (preparationCompleted_) return;
  transitionSuspended_ = false;
  preparationCompleted_ = true;
  const Ref<LetterCollectionController> words = LetterCollectionController::Instance();
  if (!RemoteConfigsLoader::IsInitialized() || !words) return;
  words->PrepareForNewLevel();
  if (!words->IsLetterSpawnLevel(Base::currentLevel())) return;
  LogInfo("Letters: {} of {}", words->CurrentLetters(), words->CurrentWord());
  // The delay keeps the letter out of a scene that is prewarming. OnStart calls this function even then, but the scene
  // is suspended at the end of the same frame, which stops the delayed call.
  pending_ = CallAfter(this, Seconds(0.5), [this] { SpawnLetter(); });
}

bool LetterCollectionManager::MayHaveLetter() const {
  const Ref<LevelManager> level = LevelManager::Instance();
  return !transitionSuspended_ && canSpawn && RemoteConfigsLoader::IsInitialized() &&
         FeatureManager::Config().LetterCollection && level && !level->isBonus &&
         level->levelType == LevelType::NORMAL && Base::currentLevel() != lastLevelCollected;
}

// Chooses a random ring of the range, below the previous letter and above the last two rings. Then moves the range.
bool LetterCollectionManager::FindSpot() {
  const int last = std::max(Base::PlatformCount() - 2, 0);
  const int from = std::clamp(spawnPosFrom, 0, last), to = std::clamp(spawnPosTo, from, last);
  const int highest = std::max(from, spawnPos + 1);
  canSpawn = false;
  if (highest >= to) return false;
  spawnPos = Random::Shared().Between(highest, to);
  spawnPosFrom = std::min(from + spawnRange, last);
  spawnPosTo = std::min(to + spawnRange, last);
  canSpawn = from + spawnRange < spawnPosTo;
  return true;
}

Ref<GameObject> LetterCollectionManager::SpawnLetter() {
  const Ref<LetterCollectionController> words = LetterCollectionController::Instance();
  if (!words || words->CurrentLetter().empty() || !MayHaveLetter() || !FindSpot()) return nullptr;
  const Ref<GameObject> object = PutOverRing(letter, spawnPos);
  if (object) words->SetLetter(*object);
  return object;
}

void LetterCollectionManager::SetLastLevelCollected() { lastLevelCollected = Base::currentLevel(); }

}  // namespace game
