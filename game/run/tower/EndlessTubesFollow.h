#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// The endless trunk. When the ball comes near its end, the top part moves below the last part.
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
