#pragma once
#include "game/Game.h"

namespace game {

// Plays the second mode's tower in driven runs: turns a gap of the tower below the ball, or tells the simulated finger
// how far to drag.
class TowerAutoPlayer : public Component {
  void OnCreated() override;
  void OnFrame() override;
  float DegreesToGap() const;  // rotation that puts a gap below the ball
  bool HitsDisk(float degrees) const;
};

}  // namespace game
