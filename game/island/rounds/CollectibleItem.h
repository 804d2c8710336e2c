#pragma once
#include "game/common/Game.h"

namespace game {

// An item that the ball collects in the second mode's tower.
class CollectibleItem : public Component {
 public:
  enum class CollectibleType { COIN, COINS, ENERGY, TOKEN };
  CollectibleType collectibleType = CollectibleType::COIN;
};

}  // namespace game
