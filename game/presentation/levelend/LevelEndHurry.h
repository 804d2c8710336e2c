#pragma once
#include "base/Maths.h"
#include "game/presentation/levelend/LevelFinishFeelController.h"

namespace game {

// Lets the player shorten the end of a level with a tap. While the ball falls through the multipliers, it dives. Once
// the ball rests, the points are added to the score at once.
class LevelEndHurry : public LevelFinishFeelFeature {
 public:
  static bool IsHurried() { return hurried; }
  static Wait Pause(double seconds);  // waits in real time; a tap ends the wait; 0 does not wait at all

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
