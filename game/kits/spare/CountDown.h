#pragma once
#include "game/Game.h"

namespace game {

// Counts down ten seconds on the label below it. A tap ends the countdown.
class CountDown : public Component {
 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  Ref<Label> timer_;
};

}  // namespace game
