#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Placed above a group of rings that the ball breaks all at once: the ball gets their combo and the fever, and the
// rings break one after another.
class GroupBreakTrigger : public Component {
 public:
  std::vector<Ref<GameObject>> platforms;  // from top to bottom; already part of the tower
  float delay = 0.15f;

  void DoReaction();

 protected:
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;

 private:
  Routine BreakAll();
};

}  // namespace game
