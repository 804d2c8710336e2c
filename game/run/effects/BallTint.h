#pragma once
#include <vector>

#include "game/common/Game.h"

namespace engine {
class Trail;
}

namespace game {

// Gives effects the current colour of the ball, which depends on the level and on the ball's skin. Add this component
// to the ball's object, which has the component `mc`.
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
