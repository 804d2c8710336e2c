#pragma once
#include <optional>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// Puts a key for the chest room into the tower. If the ball falls past the key, another one appears further down. The
// player can take one key in a level.
class ChestRoomABManager : public SingletonMB<ChestRoomABManager>, public SurvivesLevelChange {
 public:
  Template key;                       // has a ChestRoomKey and a PickupMissedTrigger
  Ref<GameObject> ribbon, checkMark;  // shown while a key waits, and when it is taken; may be null
  // The next key appears at a random ring from `spawnPosFrom` to `spawnPosTo` - 1. Both numbers then increase by
  // `spawnRange`; if this is 0, the level has only one key.
  int spawnRange = 5;
  int spawnPosFrom = 1, spawnPosTo = 5;
  int spawnPos = 0;      // ring of the latest key
  bool canSpawn = true;  // false while the level has no room for another key

  Ref<GameObject> SpawnKey();  // returns null in special levels, and if no ring is left for a key
  void HideRibbon();

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::ChestRoomKeys; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;

 private:
  void OnStart() override;
  std::optional<int> FindSpot(int rings);

  bool transitionSuspended_ = false, preparationCompleted_ = false;
  Playback pending_;
};

}  // namespace game
