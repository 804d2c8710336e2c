#pragma once
#include "game/Game.h"

namespace game {

// Counts down ten seconds on a label, which is on this object or on one of its children. A tap ends the countdown.
class CountDown : public Component {
 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  Ref<Label> timer_;
};

}  // namespace game
