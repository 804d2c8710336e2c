#pragma once
#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace game {

// Lets a background of equal tiles drift for ever. It has to be larger than what is seen of it by a tile to each side.
class BgTilingAnimation : public Component {
 public:
  float xSpeed = -0.25f, ySpeed = 0.25f;  // tiles a second, against which it drifts: as offsets of a texture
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
