#pragma once
#include "game/config/LevelType.h"
#include "game/meta/saga/map/SagaMapLevelObject.h"

namespace game {

// The bonus or boss level beside a level. It is told its number by the level it belongs to.
class SagaMapLevelObjectDumb : public SagaMapLevelObject {
 public:
  void UpdateVisualStatus(bool unlocked, bool fromGameplay) override;
  // For one that stands by itself.
  void DumbVisualSetup(SagaMapView& view, bool unlocked, bool bonusLevel, bool bossLevel, int levelNumber);
  LevelType Type() const { return haveBonusLevel_ ? LevelType::ASRM : LevelType::BOSS; }
  int CalculateLevelIDFromLevelNumber() const;  // how many of its kind come before it
  bool IsAccepted() const;                      // the player has chosen it, and not yet won it

 private:
  friend class SagaMapLevelObject;  // tells it which kind it is
  void Choose() override;
  void ChooseItself();  // a win has opened it
};

}  // namespace game
