#pragma once
#include "game/run/pickups/CollectibleBase.h"

namespace game {

// A coin on the tower. The wallet gets it as soon as the ball touches it. The visible coin then flies into the ball.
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
