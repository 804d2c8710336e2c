#pragma once
#include "base/Maths.h"
#include "game/presentation/levelend/LevelFinishFeelController.h"

namespace game {

// A tap hurries the end of a level: the ball dives through the multipliers, and once it rests, what it has earned is in
// the score at once.
class LevelEndHurry : public LevelFinishFeelFeature {
 public:
  static bool IsHurried() { return hurried; }
  static Wait Pause(double seconds);  // in real time; a tap ends it; 0 takes no frame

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
