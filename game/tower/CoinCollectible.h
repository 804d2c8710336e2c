#pragma once
#include "game/tower/CollectibleBase.h"

namespace game {

// A coin on the tower. It is in the purse as soon as the ball touches it; what is left to see flies into the ball.
class CoinCollectible : public CollectibleBase {
 public:
  Ref<Collider> coll;
  Ref<Particles> effect;

 protected:
  void Collect() override;

 private:
  Routine FlyInto(Ref<Transform> ball);
};

}  // namespace game
