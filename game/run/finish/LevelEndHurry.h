#pragma once
#include "base/Maths.h"
#include "game/run/finish/LevelFinishFeelController.h"

namespace game {

// Lets the player shorten the end of a level. The first tap while the ball falls through the multipliers makes the ball
// fall faster. The next tap, or a tap once the ball rests, skips the pauses and the counting of the points.
class LevelEndHurry : public LevelFinishFeelFeature {
 public:
  static bool IsHurried() { return hurried; }  // true after the tap that skips the pauses, until the next level
  static Wait Pause(double seconds);           // in real time; ends as soon as IsHurried() is true

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  bool WasTapped();
  void Reset() { hurried = false; }

  inline static bool hurried = false;
  double pressedAt_ = -1;  // real time
  Vec2 pressedWhere_;
};

}  // namespace game
