#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/parts/widgets/CurrencyFlyFx.h"

namespace game {

// Flies coins that the player collects in the tower to the counter in the HUD.
class CollectedCoins : public SingletonMB<CollectedCoins> {
 public:
  // ---- set in the scene ----
  Ref<CurrencyFlyFx> coinPickupFly;
  CurrencyFlyAnimationConfig coinPickupFlyConfig;
  Ref<Transform> originPosition, destinationPosition;

  void CoinCollectAnimation(int quantity);
};

}  // namespace game
