#pragma once
#include "game/common/Game.h"

namespace game {

// Interpolates the visible ball between two physics steps, so that it falls smoothly at each frame rate. The camera
// follows the interpolated position.
class BallVisualMotion : public Component {
 public:
  Ref<Transform> visualRoot;

  Vec3 Position() const { return position_; }  // the interpolated position
  float VerticalVelocity() const { return verticalVelocity_; }
  int ResetVersion() const { return resetVersion_; }  // increases at each ResetMotion
  // Shows the ball where its body is, without interpolation. Also runs by itself when the ball jumps to another place,
  // is held or is let go.
  void ResetMotion();

 protected:
  void OnCreated() override;
  void OnEnabled() override { ResetMotion(); }
  void OnPhysicsStep() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  void ResetAfterJump();

  Ref<Body> body_;
  Vec3 restLocalPosition_;
  Vec3 position_;
  float verticalVelocity_ = 0;
  float previousPhysicsY_ = 0;
  int resetVersion_ = 0;
  bool hasPhysicsSample_ = false;
  bool wasKinematic_ = false;
};

}  // namespace game
