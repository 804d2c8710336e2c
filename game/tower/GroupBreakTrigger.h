#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Place it above a group of rings. When the ball touches it, the ball gets the combo of all these rings and the fever,
// and the rings break one after another.
class GroupBreakTrigger : public Component {
 public:
  std::vector<Ref<GameObject>> platforms;  // the rings from top to bottom; only the first must be part of the tower
  float delay = 0.15f;                     // seconds from ring to ring

  void DoReaction();

 protected:
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;

 private:
  Routine BreakAll();
};

}  // namespace game
