#pragma once
#include "game/Game.h"

namespace game {

// A thing that the ball takes on its way down the second mode's tower.
class CollectibleItem : public Component {
 public:
  enum class CollectibleType { COIN, COINS, ENERGY, TOKEN };
  CollectibleType collectibleType = CollectibleType::COIN;
};

}  // namespace game
