#pragma once
#include "game/Game.h"

namespace game {

// Plays the second mode's tower for driven runs: turns it until a gap is under the ball, or shows their finger the way.
class TowerAutoPlayer : public Component {
  void OnCreated() override;
  void OnFrame() override;
  float DegreesToGap() const;  // to turn the tower by
  bool HitsDisk(float degrees) const;
};

}  // namespace game
