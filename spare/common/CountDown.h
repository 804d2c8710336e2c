#pragma once
#include "game/common/Game.h"

namespace game {

// Counts down ten seconds on a label, which is on this object or below it. Then the label says "TIME'S UP". A tap
// anywhere ends the countdown early.
class CountDown : public Component {
 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  Ref<Label> timer_;
};

}  // namespace game
