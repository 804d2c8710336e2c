#pragma once
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Puts the next letter of the player's word into the tower, once in a level.
class LetterCollectionManager : public KnownFromStart<LetterCollectionManager>, public SurvivesLevelChange {
 public:
  Template letter;  // with a LetterPickUp and a PickupMissedTrigger
  int spawnRange = 5;
  int spawnPosFrom = 2, spawnPosTo = 10;  // the rings over one of which it comes; the last one does not count
  int spawnPos = 0;                       // where it came
  bool canSpawn = true;                   // there is room for another one further down

  Ref<GameObject> SpawnLetter();  // none when this level has none, or no room
  void SetLastLevelCollected();
  static void ResetSession() { lastLevelCollected = -1; }

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Letters; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;

 private:
  void OnStart() override;
  bool MayHaveLetter() const;
  bool FindSpot();

  bool transitionSuspended_ = false, preparationCompleted_ = false;
  Playback pending_;
  inline static int lastLevelCollected = -1;  // since the program began
};

}  // namespace game
