#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Above a group of rings that the ball breaks all at once: it gets their combo and the fever, and they go one after
// another.
class GroupBreakTrigger : public Component {
 public:
  std::vector<Ref<GameObject>> platforms;  // the top one first; it stands in the tower already
  float delay = 0.15f;

  void DoReaction();

 protected:
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;

 private:
  Routine BreakAll();
};

}  // namespace game
