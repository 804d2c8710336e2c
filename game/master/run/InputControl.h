#pragma once
#include <array>
#include <utility>

#include "game/Game.h"

namespace game {

// Turns the second mode's tower under the finger. After a quick swipe it glides on for a moment.
class InputControl : public Component {
 public:
  float minSwipeDistX = 0.01f;  // share of the screen in a sixtieth of a second; slower moves do not glide on
  float rotateSpeed = 500;      // degrees for a drag over the whole screen
  float maxRotSpeed = 30;       // pixels in one frame that count
  int direction = 1;
  bool IsInputEnabled = true;  // off, the tower only glides on; a finger that stays turns it from where it is then
  bool leavesButtons = false;  // a finger that came down on a button turns nothing

  Rotation UpdateInput();                                          // of the tower; once in each frame
  void LetGo();                                                    // in place of it, while the tower stands
  float TakeLastDrag() { return std::exchange(lastDrag_, 0.0f); }  // in screen widths; 0 until there is another one
  void Turn(float degrees) { currentAngle_ += degrees; }
  void UpdateCurrentAngle(float angle);  // turns it there in half a second

 private:
  void Touch();
  void Ignore();
  void Drag();
  void Remember(float part);  // of the screen's width, that the finger has gone in this frame
  void Follow(float part);

  float currentAngle_ = 0;
  float currentAngleSpeed_ = 0;  // degrees per second, after the finger has left
  bool isOnTower_ = true;        // the finger came down there, and not on a button
  float lastDrag_ = 0;
  Vec2 startPos_;                        // of the finger in the last frame
  std::array<float, 4> speedHistory_{};  // its latest steps in degrees
  std::size_t steps_ = 0;
};

}  // namespace game
