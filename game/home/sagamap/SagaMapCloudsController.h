#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// A column of clouds along the path. Clouds that leave the screen return at the other end.
class SagaMapCloudsController : public Component {
 public:
  std::vector<Ref<GameObject>> clouds;  // sorted, the nearest first
  float spacing = 0;                    // along Z

 private:
  void OnStart() override;
  void OnFrame() override;
  void MoveTo(GameObject& cloud, float z);

  bool isEnabled_ = false;
};

}  // namespace game
