#pragma once
#include "game/Game.h"

namespace game {

// Lets the label below it count ten seconds down. A tap ends them.
class CountDown : public Component {
 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  Ref<Label> timer_;
};

}  // namespace game
