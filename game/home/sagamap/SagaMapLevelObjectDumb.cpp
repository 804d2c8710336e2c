/*
 * Takes a bonus or boss level on the map from its unlocking to its choice. The flag
 * haveBonusLevel_ decides Type(), and this type with the count of earlier levels of the type
 * identifies the level in LevelChoice. So the flags and levelObjectNumber must be set before
 * Choose or IsAccepted runs. A tap and a fresh unlock both end in Choose.
 */
#include "game/home/sagamap/SagaMapLevelObjectDumb.h"

#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/levels/nextlevel/ExoticLevelSchedule.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/flow/SceneLoader.h"

namespace game {
using Keys = PlayerPrefsKeys;

static bool IsRacing() {
  return Preferences::GetInt(Keys::RACE_JUST_FINISHED, 0) != 0 || Preferences::GetInt(Keys::RACE_IN_PROGRESS, 0) != 0;
}

void SagaMapLevelObjectDumb::UpdateVisualStatus(bool unlocked, bool fromGameplay) {
  // The exchange stores the new state and returns the old one, so only the step from locked to
  // unlocked counts as new; a second call with true gives false.
  const bool isNew = !std::exchange(isUnlocked, unlocked) && unlocked;
  if (!sagaMapView) return;
  if (padLock) padLock->SetActive(!isUnlocked);
  const bool choosesItself = isNew && fromGameplay && sagaMapView->autoSelectBonusLevelOnUnlock;
  if (choosesItself && !IsRacing() && CanHandleMouseUp()) ChooseItself();
}

// Chooses this level and moves the map to it, even if later levels are unlocked, too.
void SagaMapLevelObjectDumb::ChooseItself() {
  Choose();
  const auto camera = SagaMapCameraController::Instance();
  if (camera) camera->AutoMoveToLevel(levelObjectNumber, SceneLoader::Instance()->currentSelectedLevelObject, true);
}

void SagaMapLevelObjectDumb::DumbVisualSetup(SagaMapView& view, bool unlocked, bool bonusLevel, bool bossLevel,
                                             int levelNumber) {
  SetSagaMapView(view);
  isUnlocked = unlocked;
  if (padLock) padLock->SetActive(!unlocked);
  levelObjectNumber = levelNumber;
  haveBonusLevel_ = bonusLevel;
  haveBossLevel_ = bossLevel;
}

void SagaMapLevelObjectDumb::Choose() {
  // Must run before SetNumber, which changes the number that IsAccepted compares. A level that is
  // already accepted keeps its choice when it is tapped again.
  if (!IsAccepted()) LevelChoice::GiveUp();  // gives up another level, which is offered again
  LevelChoice::SetNumber(Type(), CalculateLevelIDFromLevelNumber());
  const auto flow = SceneLoader::Instance();
  flow->currentSelectedLevel = levelObjectNumber;
  // The bonus flag wins if both flags are set, in agreement with Type().
  haveBonusLevel_ ? flow->SelectedBonusLevel() : flow->SelectedBossLevel();
  ShowChosen(false);
}

bool SagaMapLevelObjectDumb::IsAccepted() const {
  return LevelChoice::Type() == Type() && LevelChoice::Number(Type()) == CalculateLevelIDFromLevelNumber();
}

int SagaMapLevelObjectDumb::CalculateLevelIDFromLevelNumber() const {
  return ExoticLevelSchedule::CountBefore(levelObjectNumber, Type());
}

}  // namespace game
