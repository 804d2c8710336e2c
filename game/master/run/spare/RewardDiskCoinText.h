#pragma once
#include "game/Game.h"

namespace game {

// Writes how many coins the wheel at the end of a level has brought.
class RewardDiskCoinText : public Component {
 public:
  Ref<Label> text;

 private:
  void OnEnabled() override;
};

}  // namespace game
