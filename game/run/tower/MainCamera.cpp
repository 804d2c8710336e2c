#include "game/run/tower/MainCamera.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <utility>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/physics/Body.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PerlinNoise.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ball/mc.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/HighAngleCameraManager.h"

namespace game {
namespace {
constexpr float baseMoveSeconds = 0.35f;

// Returns the first three numbers of a field of the configuration, or `usual` if there are fewer.
Vec3 ToVector(const char* field, const std::vector<float>& numbers, Vec3 usual) {
  if (numbers.size() >= 3) return {numbers[0], numbers[1], numbers[2]};
  LogWarning("MainCameraConfig.{} must have three numbers, not {}. Using the usual ones.", field, numbers.size());
  return usual;
}
Vec3 StartAngles() { return ToVector("InitialAngle", Config<MainCameraConfig>().InitialAngle, {33, 0, 0}); }
Vec3 StartPosition() { return ToVector("InitialPosition", Config<MainCameraConfig>().InitialPosition, {0, 39, -50}); }

Pose LocalPoseOf(const Transform& place) { return {place.LocalPosition(), place.LocalRotation(), place.Scale()}; }
void SetLocalPose(Transform& place, const Pose& pose) {
  place.SetLocalPosition(pose.position);
  place.SetLocalRotation(pose.rotation);
  place.SetScale(pose.scale);
}
}  // namespace

float MainCamera::FieldOfView() const {
  constexpr float degree = std::numbers::pi_v<float> / 180;
  const float angle = Config<MainCameraConfig>().FOV;
  const Vec2 screen = Device::ScreenSize();
  const float taller = screen.y / std::max(screen.x, 1.0f) / tallest;
  return taller <= 1 ? angle : 2 * std::atan(std::tan(angle / 2 * degree) * taller) / degree;
}

void MainCamera::OnCreated() {
  instance_ = this;
  mainCamera_ = FindBelow<Camera>();
  if (!mainCamera_) throw std::logic_error("Gameplay camera is missing from the camera rig.");
  cameraPose_ = LocalPoseOf(mainCamera_->Place());
  rigPose_ = {Place().Position(), Place().Rotation(), Place().Scale()};
  for (GameObject* object : Object().HomeScene().TopObjects()) {
    for (const auto& angle : object->FindAllBelow<HighAngleCameraManager>()) {
      const bool isOfThisCamera = angle->mainCameraObject == Ref<GameObject>(mainCamera_->Object());
      if (isOfThisCamera && !highAngleCamera_) highAngleCamera_ = angle;
    }
  }
  if (!dirLight) return;
  lightParent_ = dirLight->Place().Parent();
  lightPose_ = LocalPoseOf(dirLight->Place());
}

void MainCamera::OnStart() {
  ApplyCameraConfiguration();
  if (const Ref<ReviveManager> revives = Expected<ReviveManager>()) {
    revives->OnRevive.Add(this, &MainCamera::OnReviveCallback);
  }
}

void MainCamera::ApplyCameraConfiguration() {
  if (mainCamera_) {  // null only in scenes that play no levels
    const bool isBelow = &mainCamera_->Object() != &Object();
    if (isBelow) SetLocalPose(mainCamera_->Place(), cameraPose_);
    mainCamera_->SetFieldOfView(FieldOfView());
  }
  if (highAngleCamera_ && highAngleCamera_->IsAwake()) highAngleCamera_->ApplyConfiguration();
  if (Config<MainCameraConfig>().DirLightAttached && dirLight) {
    dirLight->Place().SetParent(Place(), Transform::Keep::World);
  }
  SetCameraBaseRotationAndPosition(false);
  const Ref<UI> ui = UI::Instance();
  const Ref<EndlessGenerator> endless = EndlessGenerator::Instance();
  if (endless && ui && ui->IsPreStartScreenAvailable()) endless->SetPreStartCamera();
}

void MainCamera::SetCameraBaseRotationAndPosition(bool animate) {
  const Vec3 angles = StartAngles();
  Yoffset = Config<MainCameraConfig>().OffsetY;
  if (!animate) return SetCameraBaseRotationAndPosition(StartPosition(), angles);
  StopTweens(Object());
  const auto move = [this](const Tween& tween) { tween.Ease(Ease::InOutCubic).Play(this); };
  const Rotation target = Rotation::Euler(angles.x, angles.y, angles.z);
  move(TweenTo(*this, &MainCamera::SteadyRotation, &MainCamera::SetSteadyRotation, target, baseMoveSeconds));
  move(TweenTo(*this, &MainCamera::SteadyPosition, &MainCamera::SetSteadyPosition, StartPosition(), baseMoveSeconds));
}

void MainCamera::SetCameraBaseRotationAndPosition(Vec3 position, Vec3 eulerAngles) {
  StopTweens(Object());
  SetSteadyRotation(Rotation::Euler(eulerAngles.x, eulerAngles.y, eulerAngles.z));
  SetSteadyPosition(position);
}

Vec3 MainCamera::SteadyPosition() const { return Place().Position() - appliedShakeOffset_; }
void MainCamera::SetSteadyPosition(Vec3 position) {
  Place().SetPosition(position);
  appliedShakeOffset_ = {};
}
Rotation MainCamera::SteadyRotation() const { return Place().Rotation() * appliedShakeRotation_.Inverse(); }
void MainCamera::SetSteadyRotation(const Rotation& rotation) {
  Place().SetRotation(rotation);
  appliedShakeRotation_ = {};
}

// The screen changes during a level if the player folds the phone.
void MainCamera::FitToScreen() {
  const Vec2 screen = Device::ScreenSize();
  if (screen == std::exchange(screen_, screen) || !mainCamera_) return;
  mainCamera_->SetFieldOfView(FieldOfView());
}

void MainCamera::OnLateFrame() {
  FitToScreen();
  if (levelTransitionSuspended_) return;
  if (isFollowing) FollowBall();
  if (isShakeRotating_) {
    TurnByShake(Rotation::Euler(shakeEulerOffset_.x, shakeEulerOffset_.y, shakeEulerOffset_.z));
  }
}

// Replaces the last turn by the shake. Keeps what the player has turned in the meantime.
void MainCamera::TurnByShake(const Rotation& turn) {
  Place().SetRotation(SteadyRotation() * turn);
  appliedShakeRotation_ = turn;
}

void MainCamera::FollowBall() {
  const Ref<mc> ball = Expected<mc>();
  if (!ball) return;
  const Ref<BallVisualMotion> motion = ball->Get<BallVisualMotion>();
  const float height = motion ? motion->Position().y : ball->Place().Position().y;
  const float speed = motion ? motion->VerticalVelocity() : ball->m_rigidbody().Velocity().y;

  const Vec3 rig = SteadyPosition();
  const float tracked = rig.y - Yoffset;
  const bool thrownUp = speed > Config<KWGameplayTweaksConfig>().mcUpVelocity;
  const float wanted = thrownUp ? std::max(tracked, height) : std::min(tracked, height);
  Place().SetPosition(Vec3{rig.x, Yoffset + wanted, rig.z} + offsetVector_);
  appliedShakeOffset_ = offsetVector_;
}

// ---- shaking ----

void MainCamera::Shake(float time, float frequency, float amplitudeFactor, ShakeType type, bool unscaledTime) {
  if (time <= 0 || amplitudeFactor <= 0) return;
  StopShake();
  shake_ = StartRoutine(RunShake({time, frequency, amplitudeFactor, type, unscaledTime}));
}

void MainCamera::ShakeOnFeverBreak() {
  const FeverCameraShakeConfig& config = Config<FeverCameraShakeConfig>();
  if (!config.IsEnabled) return;
  Shake(config.Duration, config.Frequency, config.Intensity, static_cast<ShakeType>(config.Type), false);
}

Routine MainCamera::RunShake(ShakeSettings settings) {
  const float seed = Random::OfDecoration().Between(1.0f, 500.0f);
  isShakeRotating_ = settings.type == ShakeType::Rotational;
  for (float t = 0; t < 1;) {
    t += (settings.unscaledTime ? Clock::RealFrameTime() : Clock::FrameTime()) / settings.time;
    const float strength = std::clamp(1 - t, 0.0f, 1.0f) * settings.amplitude;
    const float noiseA = (PerlinNoise(t * settings.frequency + 100, seed) - 0.5f) * 2;
    const float noiseB = (PerlinNoise(t * settings.frequency + 200, seed) - 0.5f) * 2;
    if (settings.type == ShakeType::VerticalPunch) {
      constexpr float fullTurn = 6.2831853f;
      offsetVector_ = {0, strength * std::sin(-fullTurn * settings.frequency * t * settings.time), 0};
    } else if (settings.type == ShakeType::Rotational) {
      shakeEulerOffset_ = Vec3{noiseA, 0, noiseB} * (strength * ShakeRotationDegrees);
    } else {
      offsetVector_ = Vec3{noiseA * ShakeHorizontalBias, noiseB, 0} * strength;
    }
    co_await NextFrame();
  }
  EndShake();
}

void MainCamera::EndShake() {
  offsetVector_ = {};
  if (!isShakeRotating_) return;
  isShakeRotating_ = false;
  shakeEulerOffset_ = {};
  TurnByShake({});
}

void MainCamera::StopShake() {
  shake_.Stop();
  EndShake();
}

// ---- other movements ----

void MainCamera::SetCameraOffset(float a, float b, float c) { Place().SetPosition(Place().Position() + Vec3{a, b, c}); }
void MainCamera::Orbit(Vec3 center, float degrees) {
  SetSteadyPosition(SteadyPosition());  // removes the shake first, so that it is not turned
  Place().Orbit(center, Vec3::Up, degrees);
}
void MainCamera::OnReviveCallback() { SetCameraOffset(reviveOffset.x, reviveOffset.y, reviveOffset.z); }

static Routine Rise(Transform* rig) {
  for (float left = 1; left > 0;) {
    rig->SetPosition(rig->Position() + Vec3{0, 15 * Clock::FrameTime(), 0});
    left -= Clock::FrameTime();
    co_await NextFrame();
  }
}

void MainCamera::GoUp() {
  isFollowing = false;
  StartRoutine(Rise(&Place()));
}

// ---- level change within the same scene ----

void MainCamera::SuspendForLevelTransition() {
  isFollowing = false;
  levelTransitionSuspended_ = true;
  StopShake();
  StopRoutines();
  StopTweens(Object());
  if (mainCamera_) StopTweens(mainCamera_->Object());
  SetSteadyPosition(SteadyPosition());
}

void MainCamera::ResetForNewLevel() {
  SuspendForLevelTransition();
  Place().SetPosition(rigPose_.position);
  Place().SetRotation(rigPose_.rotation);
  Place().SetScale(rigPose_.scale);
  if (dirLight) {
    dirLight->Place().SetParent(lightParent_, Transform::Keep::Local);
    SetLocalPose(dirLight->Place(), lightPose_);
  }
  ApplyCameraConfiguration();
}

void MainCamera::ResumeAfterLevelTransition() {
  levelTransitionSuspended_ = false;
  isFollowing = true;
}

void MainCamera::OnDisabled() { StopShake(); }

// ---- tuning ----

static void SetOffset(const Ref<Camera>& camera, float Vec3::* axis, float value) {
  Vec3 offset = camera->Place().LocalPosition();
  offset.*axis = value;
  camera->Place().SetLocalPosition(offset);
}
static void SetEulers(const Ref<Camera>& camera, float Vec3::* axis, float value) {
  Vec3 angles = camera->Place().LocalRotation().ToEuler();
  angles.*axis = value;
  camera->Place().SetLocalRotation(Rotation::Euler(angles.x, angles.y, angles.z));
}
void MainCamera::SetOffsetX(float value) { SetOffset(mainCamera_, &Vec3::x, value); }
void MainCamera::SetOffsetY(float value) { SetOffset(mainCamera_, &Vec3::y, value); }
void MainCamera::SetOffsetZ(float value) { SetOffset(mainCamera_, &Vec3::z, value); }
void MainCamera::SetEulersX(float value) { SetEulers(mainCamera_, &Vec3::x, value); }
void MainCamera::SetEulersY(float value) { SetEulers(mainCamera_, &Vec3::y, value); }
void MainCamera::SetEulersZ(float value) { SetEulers(mainCamera_, &Vec3::z, value); }

}  // namespace game
