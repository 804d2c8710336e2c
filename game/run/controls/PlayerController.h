#pragma once
#include <optional>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Turns the view when the player drags: ball and camera move together around the tower.
class PlayerController : public SingletonMB<PlayerController> {
 public:
  float rotationSpeed = 360;  // degrees for a drag across the whole screen
  float minimumDragSmoothingTime = 0.04f;
  Ref<Light> sunLight;
  bool canRotate = true;

  void Rotate(float degrees);
  float GetLastDeltaDrag() const;  // in screen widths; 0 while the view is locked
  void ResetLastInput();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();

 protected:
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnFocus(bool focused) override;

 private:
  float SmoothDelta(float raw, float seconds);
  bool HasOwnSun() const;  // true if the light is not attached to the camera

  float previousDelta_ = 0;
  float lastInputPosition_ = 0;
  float dragVelocity_ = 0;
  bool isDragging_ = false;
  bool initialCanRotate_ = true;
  Rotation initialLightRotation_;
  // Direction from the axis to the ball after the last turn. If a wall has pushed the ball back since, the next turn
  // still starts from this direction.
  std::optional<Vec3> ballDirection_;
};

}  // namespace game
