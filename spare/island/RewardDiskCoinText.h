#pragma once
#include "game/common/Game.h"

namespace game {

// For levels that end on a reward wheel like the rounds of the second mode: shows the coins that the player has won on
// the wheel.
class RewardDiskCoinText : public Component {
 public:
  Ref<Label> text;

 private:
  void OnEnabled() override;
};

}  // namespace game
