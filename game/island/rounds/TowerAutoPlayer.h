#pragma once
#include "game/common/Game.h"

namespace game {

// Plays the second mode's tower in driven runs. While Autoplay::isOn, turns the tower in each frame until a gap is
// below the ball. If a simulated finger plays instead, Autoplay::FindWay tells it how far to drag.
class TowerAutoPlayer : public Component {
  void OnCreated() override;
  void OnFrame() override;
  float DegreesToGap() const;  // rotation that puts a gap below the ball
  bool HitsDisk(float degrees) const;
};

}  // namespace game
