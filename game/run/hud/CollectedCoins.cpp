#include "game/run/hud/CollectedCoins.h"

#include "engine/scene/Transform.h"

namespace game {

void CollectedCoins::CoinCollectAnimation(int quantity) {
  if (!coinPickupFly || !originPosition) return;
  coinPickupFly->Play(originPosition, destinationPosition, quantity, {.config = &coinPickupFlyConfig});
}

}  // namespace game
