#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/run/obstacles/ButtonState.h"
#include "game/run/obstacles/Direction.h"

namespace game {

// Moves parts of a ring when the ball presses the button on the ring, and back at the next touch. If `automatic` is
// true, moves them back and forth without a button.
class PlatformSwitchReaction : public Component {
 public:
  enum class MovementType { Scale, Rotate };

  std::vector<Ref<Transform>> reactivePart, reactivePartReversed;
  MovementType movementType = MovementType::Scale;
  Direction startDirection = Direction::Left;  // of the first movement; Left: parts grow, Right: they shrink
  Direction direction = Direction::Left;       // set to startDirection by OnEnabled
  bool automatic = false;
  bool flipDirection = true;  // reversed parts, and the way back, use the other direction
  float distance = 45;        // degrees, or units of scale
  float duration = 0.25f;
  float delay = 1;  // seconds between automatic movements; 1.5 times as long before the way back

  void Triggered(Direction way) { Move(static_cast<int>(way)); }
  void ButtonChange(ButtonState state);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Part {
    Ref<Transform> place;
    Vec3 scale;
    Rotation rotation;
  };
  int FlipDirection(int way) const;
  void Move(int way);
  void MovePart(Transform& part, int way);
  Routine MoveBackAndForth();

  std::vector<Part> authored_;
};

}  // namespace game
