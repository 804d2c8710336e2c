#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/Orders.h"

namespace game {

// A layer of clouds that moves upwards while the camera falls. Place it on a child of the camera. After the layer has
// moved by its own height, it begins again.
class CloudParallax : public Component {
 public:
  float scrollPerYUnit = 0.01f;  // part of the layer's height for each unit that the camera moves
  float height = 100;            // of the layer

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterCamera; }

 private:
  Vec3 authored_;
};

}  // namespace game
