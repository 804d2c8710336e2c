#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"
#include "game/common/helpers/Orders.h"

namespace game {
class BallVisualMotion;
class HighAngleCameraManager;
class mc;
class ReviveManager;

enum class ShakeType { PerlinPositional = 0, Rotational = 1, VerticalPunch = 2 };

// The rig of the gameplay camera. It follows the ball down, does not follow ordinary bounces up, and can shake.
class MainCamera : public BaseSceneManager<MainCamera> {
 public:
  static constexpr float ShakeHorizontalBias = 3;    // factor for the sideways part of a positional shake
  static constexpr float ShakeRotationDegrees = 10;  // degrees of a rotational shake for each unit of its amplitude

  bool isFollowing = true;
  float Yoffset = 23;  // height of the rig above the lowest position of the ball
  Ref<GameObject> dirLight;
  Vec3 reviveOffset;
  // Greatest ratio of screen height to width for which the configured field of view applies. On taller screens, the
  // camera sees more above and below, so that the ring does not touch the sides.
  float tallest = INFINITY;

  Ref<Camera> GameplayCamera() const { return mainCamera_; }
  void Shake(float time, float frequency, float amplitudeFactor, ShakeType type, bool unscaledTime);
  void ShakeOnFeverBreak();
  void StopShake();
  void SetCameraBaseRotationAndPosition(bool animate);
  void SetCameraBaseRotationAndPosition(Vec3 position, Vec3 eulerAngles);
  void SetCameraOffset(float a, float b, float c);
  void Orbit(Vec3 center, float degrees);  // turns the camera around `center`; call it when the player drags
  void OnReviveCallback();

  void SuspendForLevelTransition();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();

  // ---- for callers outside this game ----
  void GoUp();
  // For tuning: each sets one coordinate or angle of the camera relative to the rig.
  void SetOffsetX(float value);
  void SetOffsetY(float value);
  void SetOffsetZ(float value);
  void SetEulersX(float value);
  void SetEulersY(float value);
  void SetEulersZ(float value);

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  int LateOrder() const override { return LateMove::Camera; }

 private:
  struct ShakeSettings {
    float time = 0;
    float frequency = 0;
    float amplitude = 0;
    ShakeType type = ShakeType::PerlinPositional;
    bool unscaledTime = false;
  };
  void ApplyCameraConfiguration();
  float FieldOfView() const;
  void FitToScreen();
  void FollowBall();
  // Position and rotation of the rig without the shake.
  Vec3 SteadyPosition() const;
  void SetSteadyPosition(Vec3 position);
  Rotation SteadyRotation() const;
  void SetSteadyRotation(const Rotation& rotation);
  Routine RunShake(ShakeSettings settings);
  void EndShake();
  void TurnByShake(const Rotation& turn);

  Ref<Camera> mainCamera_;
  Ref<HighAngleCameraManager> highAngleCamera_;
  Ref<Transform> lightParent_;
  Pose rigPose_, cameraPose_, lightPose_;  // as authored
  RoutineHandle shake_;
  Vec2 screen_;              // the size to which the field of view belongs
  Vec3 offsetVector_;        // of the shake in this frame
  Vec3 appliedShakeOffset_;  // part of the rig's current position
  Vec3 shakeEulerOffset_;
  Rotation appliedShakeRotation_;
  bool isShakeRotating_ = false;
  bool levelTransitionSuspended_ = false;
};

}  // namespace game
