#pragma once
#include <optional>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Puts a key for the chest room into the tower, at most one in a level.
class ChestRoomABManager : public SingletonMB<ChestRoomABManager>, public SurvivesLevelChange {
 public:
  Template key;                          // has a ChestRoomKey and a PickupMissedTrigger
  Ref<GameObject> ribbon, checkMark;     // shown while a key waits, and when it is taken; may be null
  int spawnRange = 5;                    // rings between a missed key and the next one; 0: no further key
  int spawnPosFrom = 1, spawnPosTo = 5;  // range of rings for the key; `spawnPosTo` is excluded
  int spawnPos = 0;                      // ring of the latest key
  bool canSpawn = true;                  // false while the level has no room for another key

  Ref<GameObject> SpawnKey();  // null if the level has no key, or no room for it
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
