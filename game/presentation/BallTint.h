#pragma once
#include <vector>

#include "game/Game.h"

namespace engine {
class Trail;
}

namespace game {

// Gives effects the colour of the ball, whatever its theme or skin makes of it.
class BallTint : public Component {
 public:
  std::vector<Ref<Particles>> drops;
  Ref<engine::Trail> trail;

 protected:
  void OnLateFrame() override;

 private:
  Color shown_ = Color::Clear;
};

}  // namespace game
