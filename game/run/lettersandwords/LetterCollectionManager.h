#pragma once
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// Puts the next letter of the word into the tower. If the ball passes the letter, the same letter appears again further
// down. The player collects at most one in a level.
class LetterCollectionManager : public KnownFromStart<LetterCollectionManager>, public SurvivesLevelChange {
 public:
  Template letter;  // has a LetterPickUp and a PickupMissedTrigger
  // The next letter appears at a random ring from `spawnPosFrom` to `spawnPosTo` - 1. Both numbers then increase by
  // `spawnRange`.
  int spawnRange = 5;
  int spawnPosFrom = 2, spawnPosTo = 10;
  int spawnPos = 0;      // ring of the latest letter
  bool canSpawn = true;  // false while the level has no room for another letter

  Ref<GameObject> SpawnLetter();  // null if the level has no letter, or no room for it
  void SetLastLevelCollected();
  static void ResetSession() { lastLevelCollected = -1; }

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Letters; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;
  void LevelWon() override;

 private:
  void OnStart() override;
  bool MayHaveLetter() const;
  bool FindSpot();

  bool transitionSuspended_ = false, preparationCompleted_ = false;
  Playback pending_;
  inline static OfPlayer<int> lastLevelCollected = -1;  // since the program start
};

}  // namespace game
