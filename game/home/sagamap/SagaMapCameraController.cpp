#include "game/home/sagamap/SagaMapCameraController.h"

#include <utility>

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/Config.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/helpers/Expected.h"
#include "game/home/sagamap/SagaMapLevelObject.h"
#include "game/home/sagamap/SagaMapTouchManager.h"
#include "game/home/sagamap/SagaMapView.h"

namespace game {
constexpr float allButStill = 0.02f;  // units per frame; a touch on a slower map is a tap

void SagaMapCameraController::OnCreated() {
  ApplyScrollRemoteConfig();
  RemoteConfigsLoader::OnInitialized.Add(this, &SagaMapCameraController::ApplyScrollRemoteConfig);
  useCustomTarget = useCustomTarget && customTarget;
  moveTarget_ = useCustomTarget ? customTarget : Ref<Transform>(Place());
  SagaMapTouchManager::onTouchBegan.Add(this, [this] {
    wasHalted_ = std::abs(velocity_) >= allButStill;
    velocity_ = flick_ = 0;
    bounceTween_.Finish();  // otherwise the view would stay where it is
    StopTweens(Place());
  });
  SagaMapTouchManager::onTouchEnded.Add(this, [this] {
    if (Pointer::WasReleased()) velocity_ = flick_;
  });
}

void SagaMapCameraController::OnStart() {
  KnownFromStart::OnStart();
  if (Camera) Camera->SetEnabled(false);
}

void SagaMapCameraController::ApplyScrollRemoteConfig() {
  const SagaMapScrollConfig& config = Config<SagaMapScrollConfig>();
  if (!config.isEnabled) return;
  touchSensitivity = config.touchSensitivity;
  touchDeceleration = std::clamp(config.touchDeceleration, 0.0f, 0.99f);  // below 1, so that the map always stops
  if (config.moveVelocityClamp.size() < 2) return;
  const auto [least, most] = std::minmax({config.moveVelocityClamp[0], config.moveVelocityClamp[1], 0.0f});
  moveVelocityClamp = {least, most};
}

Vec2 SagaMapCameraController::VisibleRange() const {
  const float z = Place().Position().z;
  return {z - std::abs(viewRange.x), z + std::abs(viewRange.y)};
}

// The camera either moves itself, or moves the levels in the opposite direction.
float SagaMapCameraController::Direction() const { return useCustomTarget ? -1 : 1; }
float SagaMapCameraController::ViewZ() const { return Direction() * moveTarget_->Position().z; }
Vec3 SagaMapCameraController::TargetAt(float viewZ) const {
  const Vec3 now = moveTarget_->Position();
  return {now.x, now.y, Direction() * viewZ};
}
void SagaMapCameraController::MoveBy(float z) { moveTarget_->SetPosition(TargetAt(ViewZ() + z)); }

void SagaMapCameraController::OnFrame() {
  const float frames = Clock::FrameTime() * 60;
  if (frames <= 0) return;
  autoMove ? MoveOn(frames) : Drag(frames);
}

// ---- scrolling with the finger ----

bool SagaMapCameraController::CanExecute() { return SagaMapTouchManager::Instance() != nullptr; }
bool SagaMapCameraController::IsThresholdPassed() const {
  const auto touch = SagaMapTouchManager::Instance();
  return touch && touch->Distance() > touchThreshold;
}

void SagaMapCameraController::Drag(float frames) {
  const auto touch = Expected<SagaMapTouchManager>();
  if (!touch) return;
  const bool isDragged = touch->touchDown && IsThresholdPassed();
  if (isDragged) {
    velocity_ = touch->touchDeltaPositionScreen.y * touchSensitivity * 0.1f / frames;
    flick_ = flick_ == 0 ? velocity_ : flick_ + (velocity_ - flick_) * std::min(frames / 4, 1.0f);
  }
  velocity_ *= std::pow(touchDeceleration, isDragged ? 1 : frames);  // while dragged, the map stays under the finger
  if (lockDown) {
    if (velocity_ > 0) velocity_ *= std::pow(0.7f, frames);
    if (ViewZ() < currentZLock_) return PullBack(1);
    lockDown = false;
  }
  if (lockUp) {
    if (velocity_ < 0) velocity_ *= std::pow(0.7f, frames);
    if (ViewZ() > currentZLock_) return PullBack(-1);
    lockUp = false;
  }
  velocity_ = std::clamp(velocity_, moveVelocityClamp.x, moveVelocityClamp.y);
  MoveBy(-velocity_ * frames);
}

void SagaMapCameraController::PullBack(float offset) {
  velocity_ = 0;
  if (currentLimitTween_.IsPlaying()) return;
  StopTweens(moveTarget_);
  const Vec3 inside = TargetAt(currentZLock_ + offset);
  currentLimitTween_ = TweenTo(*moveTarget_, &Transform::Position, &Transform::SetPosition, inside, 0.6f).Play(this);
}

void SagaMapCameraController::SetCameraLock(bool down, float past) {
  const float z = ViewZ() + (down ? past : -past);
  if (down && !lastLockType_) {
    currentZLock_ = z - viewMargin;
  } else if (!down && (lastLockType_ || currentZLock_ == 0)) {
    currentZLock_ = z + (sagaMapView && sagaMapView->reverseLevelCount ? 5 : 1) * viewMargin;
  }
  (down ? lockDown : lockUp) = true;
  lastLockType_ = down;
}

void SagaMapCameraController::ForgetCameraLocks() {
  currentZLock_ = 0;
  lockDown = lockUp = lastLockType_ = false;
}

// ---- automatic moves ----

void SagaMapCameraController::AutoMoveToLevel(int targetLevelID, Ref<SagaMapLevelObject> newTargetLevelObject,
                                              bool manual) {
  if (!sagaMapView || !sagaMapView->currentLevelObjectInSweetSpot) return;
  const int here = sagaMapView->currentLevelObjectInSweetSpot->levelObjectNumber;
  if (targetLevelID == here) return StopAutoMove();
  const bool back = sagaMapView->reverseLevelCount ? here < targetLevelID : targetLevelID < here;
  targetLevelObject = nullptr;  // drops the target of an earlier move
  if (newTargetLevelObject) return MoveTo(*newTargetLevelObject, manual);
  ActivateAutoMove(nullptr, back ? -1 : 1, manual);
}

// Compares positions: in a slow frame, the map may have scrolled past the level.
void SagaMapCameraController::MoveTo(SagaMapLevelObject& level, bool manual) {
  const bool isAhead = level.Place().Position().z > Place().Position().z;
  ActivateAutoMove(level, isAhead ? 1 : -1, manual);
}

void SagaMapCameraController::ActivateAutoMove(Ref<SagaMapLevelObject> newTargetLevelObject, int direction,
                                               bool manual) {
  if (newTargetLevelObject) targetLevelObject = newTargetLevelObject;
  autoMoveDirection_ = direction;
  autoMoveIsManual = manual;
  autoMove = true;
  currentLimitTween_.Stop();
}

void SagaMapCameraController::StopAutoMove() {
  if (sagaMapView) sagaMapView->OnAutoMoveOver();
  targetLevelObject = nullptr;
  lockDown = lockUp = autoMove = autoMoveIsManual = false;
  autoMoveDirection_ = 0;
}

bool SagaMapCameraController::IsMoving() const { return autoMove || std::abs(velocity_) > 0.01f; }

// Returns true if the view is beyond the end of the map and moves farther away. Returns false if it moves back.
bool SagaMapCameraController::IsBeyondLock() const {
  return (lockDown && autoMoveDirection_ < 0 && ViewZ() < currentZLock_) ||
         (lockUp && autoMoveDirection_ > 0 && ViewZ() > currentZLock_);
}

void SagaMapCameraController::MoveOn(float frames) {
  velocity_ = 0;
  if (IsBeyondLock()) {
    MoveBy(currentZLock_ - ViewZ());
    return StopAutoMove();
  }
  float distance = autoMoveSmooth, farthest = autoMoveSpeed * frames;
  if (targetLevelObject) {
    const Vec3 left = targetLevelObject->Place().Position() - Place().Position();
    distance = left.Length();
    farthest = std::abs(left.z);  // otherwise a slow frame would step over the target, and never return
    const bool isInSweetSpot = distance >= sweetSpotRange.x && distance <= sweetSpotRange.y;
    if (isInSweetSpot || farthest < 0.001f) return StopAutoMove();
  }
  const float way = autoMoveSpeed * (distance < autoMoveSmooth ? distance / autoMoveSmooth : 1) * frames;
  MoveBy(static_cast<float>(autoMoveDirection_) * std::min(way, farthest));
}

void SagaMapCameraController::CustomMoveReverseStart() {
  moveTarget_->MoveTo({0, 0, -5}, 0.5f).Relative().Ease(Ease::Linear).Delay(0.5f).Play(this);
}

void SagaMapCameraController::DoBounceScreenShake() {
  const auto touch = SagaMapTouchManager::Instance();
  if ((touch && touch->touchDown) || IsMoving() || currentLimitTween_.IsPlaying()) return;
  bounceTween_.Finish();
  bounceTween_ = Place().MoveTo(bounceShake, 0.2f).Relative().Punch(1).Play(this);
}

}  // namespace game
