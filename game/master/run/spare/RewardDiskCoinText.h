#pragma once
#include "game/Game.h"

namespace game {

// For ordinary levels that end on a reward wheel: shows the coins that the player has won there.
class RewardDiskCoinText : public Component {
 public:
  Ref<Label> text;

 private:
  void OnEnabled() override;
};

}  // namespace game
