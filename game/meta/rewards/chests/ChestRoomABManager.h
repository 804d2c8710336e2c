#pragma once
#include <optional>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Puts a key for the chest room into the tower, once in a level.
class ChestRoomABManager : public SingletonMB<ChestRoomABManager>, public SurvivesLevelChange {
 public:
  Template key;                          // with a ChestRoomKey and a PickupMissedTrigger
  Ref<GameObject> ribbon, checkMark;     // while a key waits; when it was taken; may be none
  int spawnRange = 5;                    // so many rings further down comes the next one; 0: a missed key is lost
  int spawnPosFrom = 1, spawnPosTo = 5;  // the rings over one of which it comes; the last one does not count
  int spawnPos = 0;                      // where it came
  bool canSpawn = true;                  // there is room for another one further down

  Ref<GameObject> SpawnKey();  // none when this level has none, or no room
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
