#include "game/meta/saga/map/SagaMapCameraController.h"

#include <utility>

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/config/RemoteConfigsLoader.h"
#include "game/meta/saga/map/SagaMapLevelObject.h"
#include "game/meta/saga/map/SagaMapTouchManager.h"
#include "game/meta/saga/map/SagaMapView.h"

namespace game {

void SagaMapCameraController::OnCreated() {
  ApplyScrollRemoteConfig();
  RemoteConfigsLoader::OnInitialized.Add(this, &SagaMapCameraController::ApplyScrollRemoteConfig);
  _moveTarget = useCustomTarget ? customTarget : Ref<Transform>(Place());
  if (const auto touch = SagaMapTouchManager::Instance()) {
    touch->onTouchBegan.Add(this, [this] {
      _velocity = _flick = 0;
      bounceTween.Finish();  // else the view would stay where it is just now
      StopTweens(Place());
    });
    touch->onTouchEnded.Add(this, [this] {
      if (Pointer::WasReleased()) _velocity = _flick;
    });
  }
}

void SagaMapCameraController::ApplyScrollRemoteConfig() {
  const SagaMapScrollConfig& config = Config<SagaMapScrollConfig>();
  if (!config.isEnabled) return;
  touchSensitivity = config.touchSensitivity;
  touchDeceleration = config.touchDeceleration;
  if (config.moveVelocityClamp.size() >= 2)
    moveVelocityClamp = {config.moveVelocityClamp[0], config.moveVelocityClamp[1]};
}

Vec2 SagaMapCameraController::VisibleRange() const {
  const float z = Place().Position().z;
  return {z - std::abs(viewRange.x), z + std::abs(viewRange.y)};
}

float SagaMapCameraController::TargetZ() const { return _moveTarget->Position().z; }
void SagaMapCameraController::MoveBy(float z) { _moveTarget->SetPosition(_moveTarget->Position() + Vec3{0, 0, z}); }

void SagaMapCameraController::OnFrame() {
  const float frames = Clock::FrameTime() * 60;
  if (frames <= 0) return;
  autoMove ? MoveOn(frames) : Drag(frames);
}

// ---- with the finger ----

void SagaMapCameraController::Drag(float frames) {
  const auto touch = SagaMapTouchManager::Instance();
  if (!touch) return;
  if (touch->touchDown && touch->Distance() > touchThreshold) {
    _velocity = touch->touchDeltaPositionScreen.y * touchSensitivity * 0.1f / frames;
    _flick = _flick == 0 ? _velocity : _flick + (_velocity - _flick) * std::min(frames / 4, 1.0f);
  }
  _velocity *= std::pow(touchDeceleration, frames);
  if (lockDown) {
    if (_velocity > 0) _velocity *= std::pow(0.7f, frames);
    if (TargetZ() < _currentZLock) return PullBack(1);
    lockDown = false;
  }
  if (lockUp) {
    if (_velocity < 0) _velocity *= std::pow(0.7f, frames);
    if (TargetZ() > _currentZLock) return PullBack(-1);
    lockUp = false;
  }
  _velocity = std::clamp(_velocity, moveVelocityClamp.x, moveVelocityClamp.y);
  MoveBy((useCustomTarget ? _velocity : -_velocity) * frames);
}

void SagaMapCameraController::PullBack(float offset) {
  _velocity = 0;
  if (currentLimitTween.IsPlaying()) return;
  StopTweens(_moveTarget);
  Vec3 inside = _moveTarget->LocalPosition();
  inside.z = _currentZLock + offset;
  currentLimitTween = _moveTarget->MoveTo(inside, 0.6f).Play(this);
}

void SagaMapCameraController::SetCameraLock(bool down) {
  const float z = TargetZ();
  if (down && !_lastLockType) {
    _currentZLock = z - viewMargin;
  } else if (!down && (_lastLockType || _currentZLock == 0)) {
    _currentZLock = z + (sagaMapView && sagaMapView->reverseLevelCount ? 5 : 1) * viewMargin;
  }
  (down ? lockDown : lockUp) = true;
  _lastLockType = down;
}

void SagaMapCameraController::ForgetCameraLocks() {
  _currentZLock = 0;
  lockDown = lockUp = _lastLockType = false;
}

// ---- by itself ----

void SagaMapCameraController::AutoMoveToLevel(int targetLevelID, Ref<SagaMapLevelObject> newTargetLevelObject,
                                              bool manual) {
  if (!sagaMapView || !sagaMapView->currentLevelObjectInSweetSpot) return;
  const int here = sagaMapView->currentLevelObjectInSweetSpot->levelObjectNumber;
  if (targetLevelID == here) return StopAutoMove();
  const bool back = sagaMapView->reverseLevelCount ? here < targetLevelID : targetLevelID < here;
  ActivateAutoMove(newTargetLevelObject, back ? -1 : 1, manual);
}

void SagaMapCameraController::ActivateAutoMove(Ref<SagaMapLevelObject> newTargetLevelObject, int direction,
                                               bool manual) {
  if (newTargetLevelObject) targetLevelObject = newTargetLevelObject;
  autoMoveDirection = useCustomTarget ? -direction : direction;
  autoMoveIsManual = manual;
  autoMove = true;
  currentLimitTween.Stop();
}

void SagaMapCameraController::StopAutoMove() {
  if (sagaMapView) sagaMapView->OnAutoMoveOver();
  targetLevelObject = nullptr;
  lockDown = lockUp = autoMove = autoMoveIsManual = false;
  autoMoveDirection = 0;
}

// On the way out; the way back is free.
bool SagaMapCameraController::IsBeyondLock() const {
  return (lockDown && autoMoveDirection < 0 && TargetZ() < _currentZLock) ||
         (lockUp && autoMoveDirection > 0 && TargetZ() > _currentZLock);
}

void SagaMapCameraController::MoveOn(float frames) {
  _velocity = 0;
  if (IsBeyondLock()) {
    MoveBy(_currentZLock - TargetZ());
    return StopAutoMove();
  }
  float distance = autoMoveSmooth;
  if (targetLevelObject) {
    distance = (targetLevelObject->Place().Position() - Place().Position()).Length();
    if (distance >= sweetSpotRange.x && distance <= sweetSpotRange.y) return StopAutoMove();
  }
  float way = autoMoveSpeed * std::clamp(distance / autoMoveSmooth, 0.0f, 1.0f) * frames;
  if (targetLevelObject) {  // after a slow frame it would step over the sweet spot, and never come back
    way = std::min(way, std::abs(targetLevelObject->Place().Position().z - Place().Position().z));
  }
  MoveBy(static_cast<float>(autoMoveDirection) * way);
}

void SagaMapCameraController::CustomMoveReverseStart() {
  _moveTarget->MoveTo({0, 0, -5}, 0.5f).Relative().Ease(Ease::Linear).Delay(0.5f).Play(this);
}

void SagaMapCameraController::DoBounceScreenShake() {
  const auto touch = SagaMapTouchManager::Instance();
  if ((touch && touch->touchDown) || autoMove || std::abs(_velocity) > 0.01f || currentLimitTween.IsPlaying()) return;
  bounceTween = Place().MoveTo(bounceShake, 0.2f).Relative().Punch(1).Play(this);
}

}  // namespace game
