#include "game/home/sagamap/SagaMapLevelObject.h"

#include <algorithm>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/input/Pointer.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/mapchests/BaseSagaMapLevelObjectChest.h"
#include "game/home/mapchests/ChestPositions.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/sagamap/BaseSagaMapLevelObjectTopChanger.h"
#include "game/home/sagamap/LevelPlatformSelectedFeedbacks.h"
#include "game/home/sagamap/PadLockAnimation.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/sagamap/SagaMapDynamicElementEvaluator.h"
#include "game/home/sagamap/SagaMapLevelObjectDumb.h"
#include "game/home/sagamap/SagaMapTouchManager.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/home/sagamap/SagaMapZoningManager.h"
#include "game/levels/LevelChoice.h"
#include "game/levels/bosslevels/ExoticLevelSchedule.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/flow/SceneLoader.h"

namespace game {
using Elements = SagaMapDynamicElementEvaluator;
using ElementType = SagaMapDynamicElementType;

void SagaMapLevelObject::OnFrame() {
  const auto camera = SagaMapCameraController::Instance();
  if (camera) currentDistanceFromCamera = (Place().Position() - camera->Place().Position()).Length();
}

// ---- standing for another level ----

void SagaMapLevelObject::VisualSetup(int levelNumber, bool unlocked, bool chestLevel, bool bonusLevel, bool bossLevel) {
  haveChest_ = chestLevel;
  haveBonusLevel_ = bonusLevel;
  haveBossLevel_ = bossLevel;
  HideLastVisualItem();
  levelObjectNumber = levelNumber;
  if (levelNumberText) levelNumberText->SetText(std::to_string(levelNumber + 1));
  UpdateVisualStatus(unlocked, false);
  ShowVisualItem(levelNumber + visualLevelOffset);
  RandomizeVortelPlatformsRot();
}

void SagaMapLevelObject::UpdateVisualStatus(bool unlocked, bool fromGameplay) {
  isUnlocked = unlocked;
  UpdateStatusMaterial();
  UpdateExoticPlatform(ElementType::AsmrLevel, bonusLevelPlatform, haveBonusLevel_, fromGameplay);
  UpdateExoticPlatform(ElementType::BossLevel, bossLevelPlatform, haveBossLevel_, fromGameplay);
  UpdateChestVisual();
  UpdateRaceLines();
}

void SagaMapLevelObject::SetSagaMapView(SagaMapView& view) { sagaMapView = view; }

void SagaMapLevelObject::SetBonusLevelVisual() {
  UpdateExoticPlatform(ElementType::AsmrLevel, bonusLevelPlatform, haveBonusLevel_, false);
  UpdateExoticPlatform(ElementType::BossLevel, bossLevelPlatform, haveBossLevel_, false);
}

ESagaMapObjectState SagaMapLevelObject::CurrentState() const {
  const auto flow = SceneLoader::Instance();
  if (flow && flow->currentSelectedLevel == levelObjectNumber) return ESagaMapObjectState::Selected;
  return isUnlocked ? ESagaMapObjectState::Unlocked : ESagaMapObjectState::Locked;
}

void SagaMapLevelObject::UpdateStatusMaterial() {
  const ESagaMapObjectState state = CurrentState();
  if (padLock) padLock->SetActive(state == ESagaMapObjectState::Locked);
  const auto flow = SceneLoader::Instance();
  if (flow && state == ESagaMapObjectState::Selected) {
    flow->currentSelectedLevelObject = this;
  } else if (flow && flow->currentSelectedLevelObject == Ref<SagaMapLevelObject>(this)) {
    flow->currentSelectedLevelObject = nullptr;  // this object stands for another level now
  }
  if (topChanger) topChanger->ChangeTop(state);
}

void SagaMapLevelObject::PlayChainAnimation() {
  if (padLockAnimation) padLockAnimation->Play();
}

// ---- objects beside the level ----

void SagaMapLevelObject::UpdateExoticPlatform(ElementType type, Ref<GameObject> visual, bool scheduled,
                                              bool fromGameplay) {
  const bool shown = scheduled && Elements::ShouldShowExotic(levelObjectNumber, isUnlocked, type);
  const char* const name = type == ElementType::BossLevel ? "bossLevelPlatform" : "bonusLevelPlatform";
  if (!Elements::SetVisualActive(visual, shown, type, levelObjectNumber, name) || !shown) return;
  ShowVisualCorrectSide(*visual, false, false);
  const auto extra = Elements::TryGetComponent<SagaMapLevelObjectDumb>(*visual, type, levelObjectNumber);
  if (!extra) return;
  extra->sagaMapView = sagaMapView;
  extra->haveBossLevel_ = haveBossLevel_;
  extra->haveBonusLevel_ = haveBonusLevel_;
  extra->levelObjectNumber = levelObjectNumber;
  extra->UpdateVisualStatus(isUnlocked, fromGameplay);
}

void SagaMapLevelObject::UpdateRaceLines() {
  const SagaMapRaceVisibility race = Elements::EvaluateRace(levelObjectNumber);
  Elements::SetVisualActive(raceStartLineVisual, race.ShowStartLine, ElementType::RaceStartLine, levelObjectNumber,
                            "raceStartLineVisual");
  Elements::SetVisualActive(raceFinishLineVisual, race.ShowFinishLine, ElementType::RaceFinishLine, levelObjectNumber,
                            "raceFinishLineVisual");
}

void SagaMapLevelObject::UpdateChestVisual() {
  const Ref<BaseSagaMapLevelObjectChest> chest = sagaMapLevelObjectChest;
  const std::string fault =
      chest ? chest->ValidateReferences() : "missing chest controller reference '_sagaMapLevelObjectChest'";
  if (!fault.empty()) {
    if (haveChest_ && isUnlocked) Elements::LogValidationFailure(ElementType::Chest, levelObjectNumber, fault);
    haveChest_ = false;
    if (chest) chest->HidePlatform();
    return;
  }
  const bool shown = sagaMapView && ChestPositions::ShouldShowChest(levelObjectNumber, isUnlocked, haveChest_,
                                                                    sagaMapView->levelCountBetweenChest,
                                                                    sagaMapView->ChestPreviewRange());
  chest->chestPlatform->SetActive(shown);
  if (!shown) return;
  if (SharesPlace()) {
    HideLastVisualItem();
  } else {
    chest->ChestSizeChange();
  }
  ShowVisualCorrectSide(*chest->chestPlatform, false, true);
  chest->LevelIndex = levelObjectNumber;
  chest->Declined = isUnlocked && ChestRoadManager::IsDeclinedChest(levelObjectNumber);
  chest->Declined || IsChestClosed(levelObjectNumber) ? chest->ActivateClosedChest() : chest->ActivateOpenedChest();
}

bool SagaMapLevelObject::IsChestClosed(int levelNumber) const {
  return !isUnlocked || Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_OPENNED_CHEST, 0) < levelNumber;
}
Ref<GameObject> SagaMapLevelObject::ShownChest() const {
  const Ref<GameObject> chest = sagaMapLevelObjectChest ? sagaMapLevelObjectChest->chestPlatform : nullptr;
  return chest && chest->IsActive() ? chest : nullptr;
}
bool SagaMapLevelObject::IsAboutToOpen() const {
  return isUnlocked && sagaMapLevelObjectChest &&
         sagaMapLevelObjectChest->IsAboutToOpen(levelObjectNumber, IsChestShown());
}

// ---- scenery ----

bool SagaMapLevelObject::SharesPlace() const { return hasOnePlaceBeside || FeatureManager::Config().SagaMapRework; }

const LevelObjectItemData* SagaMapLevelObject::TryGetLevelObjectItemForLevel(int levelNumber) const {
  const auto item = std::ranges::find(manualVisualItemIDPerLevel, levelNumber, &LevelObjectItemData::levelNumber);
  return item == manualVisualItemIDPerLevel.end() ? nullptr : &*item;
}

void SagaMapLevelObject::ShowVisualItem(int number) {
  if (const LevelObjectItemData* const item = TryGetLevelObjectItemForLevel(number)) {
    lastVisualItem_ = item->itemObjectRef;
    if (!lastVisualItem_) return;
    lastVisualItem_->Place().SetLocalPosition(item->itemRelativePosition);
    return lastVisualItem_->SetActive(true);
  }
  const bool hasItem = autoVisualItem && itemLevelCountSeperator > 0 && number % itemLevelCountSeperator == 0;
  if (number > 0 && hasItem) SetAutoItem(number);
}

void SagaMapLevelObject::SetAutoItem(int number) {
  if (!visualParent || visualParent->Children().empty()) return;
  const std::vector<Transform*>& items = visualParent->Children();
  GameObject& item = items[static_cast<std::size_t>(number / itemLevelCountSeperator) % items.size()]->Object();
  lastVisualItem_ = item;
  const auto zones = SagaMapZoningManager::Instance();
  if (zones && zones->HasSceneryAt(number)) return;
  if (!SharesPlace()) return ShowVisualCorrectSide(item, randomizeRotation, false);
  if (IsChestShown() || haveBonusLevel_ || haveBossLevel_) return;
  hasOnePlaceBeside ? ShowVisualCorrectSide(item, false, false) : item.SetActive(true);
}

void SagaMapLevelObject::HideLastVisualItem() {
  if (lastVisualItem_) lastVisualItem_->SetActive(false);
  lastVisualItem_ = nullptr;
}

// Shows the object on the side towards the middle of the map.
void SagaMapLevelObject::ShowVisualCorrectSide(GameObject& object, bool turned, bool aligned) {
  const bool isRight = Place().Position().x > 0;
  Vec3 place = object.Place().LocalPosition();
  place.x = isRight ? -std::abs(place.x) : std::abs(place.x);
  object.Place().SetLocalPosition(place);
  if (isRight && aligned) object.Place().SetRotation(Rotation::Yaw(-45));
  if (turned) object.Place().SetRotation(Rotation::Yaw(42 * static_cast<float>(levelObjectNumber)));
  object.SetActive(true);
}

void SagaMapLevelObject::RandomizeVortelPlatformsRot() {
  int turn = Random::OfDecoration().Below(4);
  for (std::size_t i = 0; i < vortelPlatforms.size() && i < 2; ++i) {  // only the first two are rotated
    if (vortelPlatforms[i]) vortelPlatforms[i]->SetRotation(Rotation::Yaw(90 * static_cast<float>(turn)));
    turn += Random::OfDecoration().Between(1, 3);  // differs from the previous one
  }
}

// ---- choosing the level ----

bool SagaMapLevelObject::CanHandleMouseUp() const {
  return sagaMapView && SagaMapTouchManager::Instance() && SceneLoader::Instance() && SagaMapSoundManager::Instance();
}

void SagaMapLevelObject::HandleTap() {
  if (!CanHandleMouseUp() || SagaMapTouchManager::Instance()->touchMoved || Pointer::IsOverUi()) return;
  if (!isUnlocked) return ShowLocked();
  const auto camera = SagaMapCameraController::Instance();
  if (camera && camera->autoMove) camera->StopAutoMove();  // otherwise the ball would go on to its target
  if (const auto chests = Expected<ChestRoadManager>()) chests->OfferAgain();
  Choose();
}

void SagaMapLevelObject::ShowLocked() {
  if (!padLock) return;
  HapticController::Play(HapticPreset::Light, HapticPreset::None);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
  refusal_.Finish();
  refusal_ = padLock->Place().ScaleTo(0.5f, 0.3f).Relative().Punch().Play(this);
}

// True if `level` is the newest one, and the player has accepted the bonus or boss level beside it.
static bool IsNewestOfferAccepted(int level) {
  const LevelType type = LevelChoice::Type();
  return LevelChoice::IsExotic() && level == Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0) &&
         LevelChoice::Number(type) == ExoticLevelSchedule::CountBefore(level, type);
}

void SagaMapLevelObject::Choose() {
  const auto flow = SceneLoader::Instance();
  flow->currentSelectedLevel = levelObjectNumber;
  flow->UnSelectBonusLevel();
  const bool isTurnedDown = IsNewestOfferAccepted(levelObjectNumber);
  LevelChoice::GiveUp();
  if (isTurnedDown) LevelChoice::AnswerOffer();  // PLAY begins this level; the other one waits on the map
  ShowChosen(true);
}

void SagaMapLevelObject::ShowChosen(bool moveCamera) {
  sagaMapView->RefreshLevelObjects(false);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
  SetSelected(moveCamera);
}

void SagaMapLevelObject::SetSelected(bool moveCamera) {
  const auto camera = SagaMapCameraController::Instance();
  if (moveCamera && camera) camera->AutoMoveToLevel(levelObjectNumber, this, true);
  if (levelPlatformSelectedFeedbacks) levelPlatformSelectedFeedbacks->StartFeedbacks();
  if (sagaMapView) sagaMapView->LevelObjectSelected(*this);
}

void SagaMapLevelObject::BounceShake() {
  if (!isUnlocked) return;
  if (sagaMapLevelObjectChest) sagaMapLevelObjectChest->CheckIfShouldOpenChest(levelObjectNumber, IsChestShown());
  if (topChanger) topChanger->Press();
  if (!levelNumberText) return;
  swing_.Finish();
  Transform& number = levelNumberText->Place();  // keeps its own rotation, since it may lie flat on the level
  swing_ = number.TurnTo(Rotation::Yaw(-2) * number.LocalRotation(), 0.3f).Punch().Play(this);
}

}  // namespace game
