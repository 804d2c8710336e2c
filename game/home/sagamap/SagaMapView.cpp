#include "game/home/sagamap/SagaMapView.h"

#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/mapchests/ChestPositions.h"
#include "game/home/sagamap/PadLockAnimation.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/sagamap/SagaMapLevelObjectDumb.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/home/sagamap/SagaMapTouchManager.h"
#include "game/home/sagamap/SagaMapZoningManager.h"
#include "game/levels/LevelChoice.h"
#include "game/levels/bosslevels/ExoticLevelSchedule.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

// ---- start ----

void SagaMapView::OnCreated() {
  if (!cameraController) cameraController = SagaMapCameraController::Instance();
  if (!cameraController->sagaMapView) cameraController->sagaMapView = this;
}

void SagaMapView::OnStart() {
  const int chestInterval = Preferences::GetInt(PlayerPrefsKeys::DEBUG_CHEST_INTERVAL_KEY);
  if (chestInterval > 0) levelCountBetweenChest = chestInterval;
  SetupLevelObjects();
  if (playButton) playButton->SetActive(false);
  MoveLevelObjectsOutOfViewRange();
}

void SagaMapView::ConnectTo(SceneLoader& flow) {
  flow.sagaMapView = this;
  flow.mapAppears.Add(this, &SagaMapView::SelectLastPossibleLevel);
  flow.mapSettles.Add(this, [this] { UpdateCurrentMax(false); });
}

void SagaMapView::SetupLevelObjects() {
  const auto zones = Expected<SagaMapZoningManager>();
  if (zones) zones->MeetZones();
  UpdateCurrentMax(true);
  const int first = currentMaxLevel_;
  for (std::size_t i = 0; i < allLevelObject.size(); ++i) {
    SagaMapLevelObject& object = *allLevelObject[i];
    const int place = static_cast<int>(i), level = reverseLevelCount ? first - place : first + place;
    if (first % 2 != 0) {
      Vec3 mirrored = object.Place().LocalPosition();
      mirrored.x = -mirrored.x;
      object.Place().SetLocalPosition(mirrored);
    }
    object.SetSagaMapView(*this);
    if (level < 0) continue;
    UpdateLevelObject(object, level, false, false);
  }
  currentLevelObjectInSweetSpot = FindIfMaxLevelAlreadySpawned();  // independent of the camera's position
  StartAutoMoveToMaxLevel();
  if (reverseLevelCount && first <= 5) {
    cameraController->CustomMoveReverseStart();
    ForceLevelGoDownForReverseStart();
  }
  if (zones) zones->InitZoning();
}

// For new players, also shows the next levels below the first ones.
void SagaMapView::ForceLevelGoDownForReverseStart() {
  for (int i = currentMaxLevel_; i < 7 && !allLevelObject.empty(); ++i) {
    lastSet_ = allLevelObject.front()->levelObjectNumber + (reverseLevelCount ? 1 : -1);
    Recycle(false);
  }
}

void SagaMapView::OnDestroyed() {
  if (waterMat) waterMat->SetNumber("_LevelNumber", 0);
}

// ---- the highest level ----

int SagaMapView::ReachedLevel() const {
  return useDebugMaxLevel ? debugMaxLevel : Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
}

void SagaMapView::UpdateCurrentMax(bool startup) {
  const int before = currentMaxLevel_;
  currentMaxLevel_ = ReachedLevel();
  if (const auto flow = Expected<SceneLoader>()) flow->currentSelectedLevel = currentMaxLevel_;
  if (waterMat) waterMat->SetNumber("_LevelNumber", static_cast<float>(currentMaxLevel_));
  const float highest = static_cast<float>(currentMaxLevel_);
  currentLevelRange_ = {std::trunc(highest - std::abs(relativeLevelRange.x)), highest + std::abs(relativeLevelRange.y)};
  if (startup) return;
  if (before != currentMaxLevel_) {
    cameraController->ForgetCameraLocks();
    if (const auto zones = Expected<SagaMapZoningManager>()) zones->InitZoning();
  }
  StartAutoMoveToMaxLevel();
  RefreshLevelObjects(true);
  if (walksFromLevelToLevel && before < currentMaxLevel_) WalkFrom(before);
  if (FeatureManager::Config().SagaMapRework && before < currentMaxLevel_) VisualUnlockNewLevel();
}

// Lets the ball hop from this level over all levels won since.
void SagaMapView::WalkFrom(int levelNumber) {
  const Ref<SagaMapPlayerAvatar> ball = sagaMapPlayerAvatar;
  if (!ball || !ball->targetedLevelObject || ball->targetedLevelObject->levelObjectNumber != levelNumber) return;
  std::vector<Ref<SagaMapLevelObject>> way;
  for (int next = levelNumber + 1; next <= currentMaxLevel_; ++next) {
    way.push_back(FindObjectOf(next));
    if (!way.back()) return;
  }
  ball->MoveAlong(way);
}

void SagaMapView::VisualUnlockNewLevel() {
  const Ref<SagaMapLevelObject> unlocked = FindObjectOf(currentMaxLevel_);
  if (unlocked) unlocked->PlayChainAnimation();
}

void SagaMapView::RefreshLevelObjects(bool fromGameplay) {
  for (const Ref<SagaMapLevelObject>& object : allLevelObject) {
    if (!object->sagaMapView) object->sagaMapView = this;
    object->UpdateVisualStatus(currentMaxLevel_ >= object->levelObjectNumber, fromGameplay);
  }
}

Ref<SagaMapLevelObject> SagaMapView::FindObjectOf(int levelNumber) const {
  for (const Ref<SagaMapLevelObject>& object : allLevelObject) {
    if (object->levelObjectNumber == levelNumber) return object;
  }
  return nullptr;
}
Ref<SagaMapLevelObject> SagaMapView::FindIfMaxLevelAlreadySpawned() {
  const Ref<SagaMapLevelObject> found = FindObjectOf(currentMaxLevel_);
  if (found) maxLevelObject_ = found;
  return found;
}

// ---- queries ----

int SagaMapView::ChestPreviewRange() const {
  return chestPreviewBuffer + static_cast<int>(std::abs(relativeLevelRange.y));
}
bool SagaMapView::IsAboutToOpen() const {
  return std::any_of(allLevelObject.begin(), allLevelObject.end(),
                     [](const Ref<SagaMapLevelObject>& object) { return object->IsAboutToOpen(); });
}
Vec3 SagaMapView::GetLevelNumberPosition(int levelNumber) const {
  const Ref<SagaMapLevelObject> object = FindObjectOf(levelNumber);
  return object ? object->Place().Position() : Vec3{0, 0, -1};
}

// ---- choosing a level ----

// The accepted bonus or boss level beside `highest`, or `highest` itself.
static SagaMapLevelObject& NextAt(SagaMapLevelObject& highest) {
  for (const Ref<GameObject>& platform : {highest.bonusLevelPlatform, highest.bossLevelPlatform}) {
    if (!platform || !platform->IsActive()) continue;
    const Ref<SagaMapLevelObjectDumb> extra = platform->Get<SagaMapLevelObjectDumb>();
    if (extra && extra->IsAccepted()) return *extra;
  }
  return highest;
}

void SagaMapView::SelectLastPossibleLevel() {
  if (const Ref<SagaMapLevelObject> known = FindIfMaxLevelAlreadySpawned()) known->UpdateStatusMaterial();
  CallAfter(this, RealSeconds(0.01), [this] {
    const auto flow = SceneLoader::Instance();
    const Ref<SagaMapLevelObject> highest = FindIfMaxLevelAlreadySpawned();  // may have changed during the wait
    if (!highest || !flow) return;
    flow->currentSelectedLevel = currentMaxLevel_;
    flow->UnSelectBonusLevel();
    RefreshLevelObjects(false);
    flow->currentSelectedLevel = ReachedLevel();  // the map may show the opening padlock later
    cameraController->AutoMoveToLevel(currentMaxLevel_, highest, true);
    SagaMapLevelObject& next = NextAt(*highest);
    if (&next == highest.Get()) LevelChoice::GiveUp();  // gives up a bonus or boss level beside an older level
    next.SetSelected(false);
  });
}

void SagaMapView::LevelObjectSelected(SagaMapLevelObject& levelObject) {
  maxLevelObject_ = levelObject;
  if (sagaMapPlayerAvatar) sagaMapPlayerAvatar->MoveToNewSelected(levelObject);
  ShowPlayButton();
}

void SagaMapView::StartAutoMoveToMaxLevel() {
  if (const auto flow = Expected<SceneLoader>()) {
    flow->UnSelectBonusLevel();
    const bool hadOther = std::exchange(flow->currentSelectedLevel, currentMaxLevel_) != currentMaxLevel_;
    if (hadOther) RefreshLevelObjects(false);
  }
  const Ref<SagaMapLevelObject> here = currentLevelObjectInSweetSpot;
  if (here && here->levelObjectNumber == currentMaxLevel_) {
    const bool goesOnPastIt = cameraController->IsMoving() && cameraController->targetLevelObject != here;
    if (goesOnPastIt) cameraController->MoveTo(*here, false);
    if (sagaMapPlayerAvatar) sagaMapPlayerAvatar->MoveToNewSelected(NextAt(*here));
    return ShowPlayButton();
  }
  cameraController->AutoMoveToLevel(currentMaxLevel_, FindIfMaxLevelAlreadySpawned(), false);
}

void SagaMapView::OnAutoMoveOver() {
  if (!sagaMapPlayerAvatar || cameraController->autoMoveIsManual) return;
  if (sagaMapPlayerAvatar->IsOn(maxLevelObject_)) return;
  const Ref<SagaMapLevelObject> highest = FindIfMaxLevelAlreadySpawned();
  if (!highest) return;
  highest->UpdateStatusMaterial();
  sagaMapPlayerAvatar->MoveToNewSelected(NextAt(*highest));
}

// ---- each frame ----

void SagaMapView::OnFrame() {
  CheckAllForSweetSpot();
  const auto touch = SagaMapTouchManager::Instance();
  if (!(touch && touch->touchMoved) && !cameraController->autoMove) return;
  const auto flow = SceneLoader::Instance();
  if (!flow || !flow->IsAway()) MoveLevelObjectsOutOfViewRange();
}

void SagaMapView::CheckAllForSweetSpot() {
  constexpr float best = 1.25f;
  currentLevelObjectInSweetSpot = nullptr;
  float nearest = 500 - best;
  for (const Ref<SagaMapLevelObject>& object : allLevelObject) {
    const float off = std::abs(object->currentDistanceFromCamera - best);
    if (off > nearest) continue;
    nearest = off;
    currentLevelObjectInSweetSpot = object;
  }
}

// ---- reusing the level objects ----

// True for the level itself, and for the bonus or boss level beside it.
static bool IsAt(const SagaMapLevelObject& level, const Ref<SagaMapLevelObject>& chosen) {
  if (!chosen) return false;
  const Ref<GameObject> object = chosen->Object();
  return object == Ref<GameObject>(level.Object()) || object == level.bonusLevelPlatform ||
         object == level.bossLevelPlatform;
}

void SagaMapView::UpdateLevelObject(SagaMapLevelObject& levelObject, int levelNumber, bool updatePosition,
                                    bool goingUp) {
  const bool wasHighest = levelObject.levelObjectNumber == currentMaxLevel_ && currentMaxLevel_ != 0;
  if (wasHighest || IsAt(levelObject, maxLevelObject_)) maxLevelObject_ = nullptr;
  if (levelNumber == currentMaxLevel_) maxLevelObject_ = levelObject;

  const bool hasChest = ChestPositions::IsChestPosition(levelNumber, levelCountBetweenChest);
  const bool isBonus = ExoticLevelSchedule::IsScheduled(levelNumber, LevelType::ASRM);
  const bool isBoss = ExoticLevelSchedule::IsScheduled(levelNumber, LevelType::BOSS);
  levelObject.VisualSetup(levelNumber, currentMaxLevel_ >= levelNumber, hasChest, isBonus, isBoss);
  if (!updatePosition) return;
  Vec3 place = levelObject.Place().Position();
  place.z = goingUp ? allLevelObject.back()->Place().Position().z + zLevelObjectSpacing
                    : allLevelObject.front()->Place().Position().z - zLevelObjectSpacing;
  levelObject.Place().SetPosition(place);
}

// Moves the object at one end to the other end, as level `lastSet_`.
void SagaMapView::Recycle(bool goingUp) {
  const auto moved = goingUp ? allLevelObject.begin() : allLevelObject.end() - 1;
  tmpLevelObject_ = *moved;
  UpdateLevelObject(*tmpLevelObject_, lastSet_, true, goingUp);
  goingUp ? std::rotate(moved, moved + 1, allLevelObject.end())
          : std::rotate(allLevelObject.begin(), moved, allLevelObject.end());
}

void SagaMapView::MoveLevelObjectsOutOfViewRange() {
  const Vec2 seen = cameraController->VisibleRange();
  for (const Ref<SagaMapLevelObject>& object : allLevelObject) {
    const float z = object->Place().Position().z;
    const bool goingUp = z < seen.x;
    if (!goingUp && z <= seen.y) continue;
    (goingUp ? cameraController->lockDown : cameraController->lockUp) = false;
    const int end = (goingUp ? allLevelObject.back() : allLevelObject.front())->levelObjectNumber;
    const int next = goingUp == reverseLevelCount ? end - 1 : end + 1;
    const float level = static_cast<float>(next);
    // Levels on the way to the range do not count as beyond it: the player may have advanced far.
    const bool isBeyond = next > end ? level > currentLevelRange_.y : level < currentLevelRange_.x;
    if (next < 0 || isBeyond) {
      // After slow frames the end is noticed late, beyond the last level.
      const float past = goingUp ? seen.x - z : allLevelObject.back()->Place().Position().z - seen.y;
      cameraController->SetCameraLock(!goingUp, past);
    } else {
      lastSet_ = next;
      Recycle(goingUp);
    }
    break;
  }
  const bool isHighest = tmpLevelObject_ && lastSet_ == currentMaxLevel_;
  if (isHighest && cameraController->autoMove && !cameraController->autoMoveIsManual) {
    cameraController->MoveTo(*tmpLevelObject_, false);
  }
  UpdateButtons();
}

// ---- buttons ----

// Shows a button with a small jump: PLAY, or the button that leads back. Only one of them is visible at a time.
static Tween TakeTurn(GameObject& button) {
  StopTweens(button.Place());
  button.SetActive(true);
  return SpringUp(button.Place(), 0.25f, 0.6f);
}

static void HideGoToMaxButton(const Ref<GameObject>& button) {
  if (!button || !button->IsActive()) return;
  StopTweens(button->Place());
  button->Place().SetScale(1);
  button->SetActive(false);
}

void SagaMapView::UpdateButtons() {
  const auto flow = SceneLoader::Instance();
  if (!flow || !currentLevelObjectInSweetSpot) return;
  const int selected = flow->currentSelectedLevel;
  const bool isInView = currentLevelObjectInSweetSpot->levelObjectNumber == selected;
  if (isInView || (maxLevelObject_ && maxLevelObject_->levelObjectNumber == selected)) return ShowPlayButton();
  const bool mayPlay = playButton && playButton->IsActive();
  if (!maxLevelObject_ || !mayPlay) ShowGoToMaxButton();  // also if the player scrolls past the newest level
}

void SagaMapView::ShowGoToMaxButton() {
  const int here = currentLevelObjectInSweetSpot->levelObjectNumber;
  const bool isBeyond = reverseLevelCount ? here < currentMaxLevel_ : here > currentMaxLevel_;
  if (playButton) playButton->SetActive(false);
  const Ref<GameObject> chosen = isBeyond ? goToMaxLevelButtonDown : goToMaxLevelButtonUp;
  HideGoToMaxButton(isBeyond ? goToMaxLevelButtonUp : goToMaxLevelButtonDown);
  if (!chosen || chosen->IsActive()) return;
  const Tween pulse = StretchTo(chosen->Place(), {-0.05f, 0.06f, 0}, 0.5f).Relative().Ease(Ease::OutBack);
  Sequence().Then(TakeTurn(*chosen)).Then(pulse.BackAndForth(Tween::Forever)).Play(this);
}

static bool IsSeen(const Ref<GameObject>& button) { return button && button->IsActive(); }

void SagaMapView::ShowPlayButton() {
  const bool takesTurn = IsSeen(goToMaxLevelButtonDown) || IsSeen(goToMaxLevelButtonUp);
  if (playButton && !playButton->IsActive()) {
    playButton->SetActive(true);
    if (takesTurn) TakeTurn(*playButton).Play(this);
  }
  HideGoToMaxButton(goToMaxLevelButtonDown);
  HideGoToMaxButton(goToMaxLevelButtonUp);
}

}  // namespace game
