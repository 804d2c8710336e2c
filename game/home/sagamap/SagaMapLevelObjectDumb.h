#pragma once
#include "game/common/config/LevelType.h"
#include "game/home/sagamap/SagaMapLevelObject.h"

namespace game {

// The bonus or boss level beside an ordinary level. The ordinary level's object sets `levelObjectNumber`, which is the
// same for both.
class SagaMapLevelObjectDumb : public SagaMapLevelObject {
 public:
  void UpdateVisualStatus(bool unlocked, bool fromGameplay) override;
  LevelType Type() const { return haveBonusLevel_ ? LevelType::ASRM : LevelType::BOSS; }
  int CalculateLevelIDFromLevelNumber() const;  // number of earlier levels of the same type
  bool IsAccepted() const;                      // chosen, and not won yet

  // ---- for callers outside this game ----
  // Sets up a bonus or boss level that has no ordinary level beside it.
  void DumbVisualSetup(SagaMapView& view, bool unlocked, bool bonusLevel, bool bossLevel, int levelNumber);

 private:
  friend class SagaMapLevelObject;  // sets the type
  void Choose() override;
  void ChooseItself();  // called when a win has unlocked the level
};

}  // namespace game
