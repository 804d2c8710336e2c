#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Place it above a group of rings. When the ball touches it, the ball gets the combo of all these rings and the fever,
// and the rings break one after another.
class GroupBreakTrigger : public Component {
 public:
  // The rings from top to bottom. The first one must be in Base::platforms. OnStart inserts the others behind it.
  std::vector<Ref<GameObject>> platforms;
  float delay = 0.15f;  // seconds from ring to ring

  void DoReaction();

 protected:
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;

 private:
  Routine BreakAll();
};

}  // namespace game
