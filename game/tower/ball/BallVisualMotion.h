#pragma once
#include "game/Game.h"

namespace game {

// Shows the ball between two physics steps, so that it falls smoothly at every frame rate. The camera follows what is
// shown.
class BallVisualMotion : public Component {
 public:
  Ref<Transform> visualRoot;

  float PositionHeight() const { return Position.y; }
  float VerticalVelocity() const { return verticalVelocity; }
  int ResetVersion() const { return resetVersion; }  // another one after each jump
  void ResetMotion();

 protected:
  void OnCreated() override;
  void OnEnabled() override { ResetMotion(); }
  void OnPhysicsStep() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  void ResetAfterJump();

  Ref<Body> _body;
  Vec3 _restLocalPosition;
  Vec3 Position;
  float verticalVelocity = 0;
  float _previousPhysicsY = 0;
  int resetVersion = 0;
  bool _hasPhysicsSample = false;
  bool _wasKinematic = false;
};

}  // namespace game
