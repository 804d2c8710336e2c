#pragma once
#include "game/Game.h"
#include "game/kits/Orders.h"

namespace game {

// A layer of clouds that passes as the camera falls, slower than the tower. It hangs on the camera and repeats itself
// after its height.
class CloudParallax : public Component {
 public:
  float scrollPerYUnit = 0.01f;  // heights of the layer
  float height = 100;

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterCamera; }

 private:
  Vec3 authored_;
};

}  // namespace game
