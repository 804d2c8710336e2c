#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// The trunk without an end: its uppermost part goes below the last one when the ball comes near that.
class EndlessTubesFollow : public Component {
 public:
  std::vector<Ref<Transform>> tubes;  // from top to bottom
  float yDistanceBetweenTubes = -133.85f;
  float yThresholdDistance = 30;

 protected:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  std::vector<Vec3> places_;
};

}  // namespace game
