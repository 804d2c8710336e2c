#pragma once
#include <array>
#include <utility>

#include "game/common/Game.h"

namespace game {

// Turns the second mode's tower by touch. After a quick swipe, the tower keeps turning for a moment.
class InputControl : public Component {
 public:
  float minSwipeDistX = 0.01f;  // fraction of the screen's width in 1/60 s; slower moves stop at once
  float rotateSpeed = 500;      // degrees for a drag across the whole screen
  float maxRotSpeed = 30;       // in pixels; if the finger moves further in one frame, the rest is ignored
  int direction = 1;
  // False: the tower ignores the finger and only glides on. Movements of the finger in the meantime never count.
  bool IsInputEnabled = true;
  bool leavesButtons = false;  // true: touches on a button do not turn the tower

  Rotation UpdateInput();  // returns the tower's rotation; call once in each frame
  void LetGo();            // call it in place of UpdateInput while the tower must not turn
  // Returns how far the finger moved in the latest frame, in screen widths, and resets this value to 0.
  float TakeLastDrag() { return std::exchange(lastDrag_, 0.0f); }
  void Turn(float degrees) { currentAngle_ += degrees; }

  // ---- for callers outside this game ----
  void UpdateCurrentAngle(float angle);  // turns the tower to `angle` in half a second

 private:
  void Touch();
  void Ignore();
  void Drag();
  void Remember(float part);  // movement in this frame, as a fraction of the screen's width
  void Follow(float part);

  float currentAngle_ = 0;
  float currentAngleSpeed_ = 0;  // degrees per second after the release
  bool isOnTower_ = true;        // the touch began on the tower, not on a button
  float lastDrag_ = 0;
  Vec2 startPos_;                        // finger position in the last frame
  std::array<float, 4> speedHistory_{};  // latest steps in degrees
  std::size_t steps_ = 0;
};

}  // namespace game
