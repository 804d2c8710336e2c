#pragma once
#include "game/Game.h"

namespace game {

// Shows the coins won by the wheel at the end of a level.
class RewardDiskCoinText : public Component {
 public:
  Ref<Label> text;

 private:
  void OnEnabled() override;
};

}  // namespace game
