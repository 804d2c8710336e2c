#pragma once
#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {

// Moves a background of equal tiles without end. It must be larger than its visible part by a tile on each side.
class BgTilingAnimation : public Component {
 public:
  float xSpeed = -0.25f, ySpeed = 0.25f;  // tiles per second; positive values move it left and down
  Vec2 tile = {100, 100};

 private:
  void OnStart() override {
    area_ = Get<Rect>();
    began_ = Clock::GameTime();
    rest_ = area_->Position();
  }
  void OnFrame() override {
    const double time = Clock::GameTime() - began_;
    const auto part = [time](float speed) { return static_cast<float>(std::fmod(time * speed, 1)); };
    area_->SetPosition(rest_ - Vec2{part(xSpeed) * tile.x, part(ySpeed) * tile.y});
  }
  Ref<Rect> area_;
  Vec2 rest_;
  double began_ = 0;
};

}  // namespace game
