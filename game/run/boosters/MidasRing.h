#pragma once
#include "game/run/pickups/CollectibleBase.h"

namespace game {

// The hoop with coins that MidasHandBoostManager lays round a ring.
class MidasRing : public CollectibleBase {
 public:
  Ref<GameObject> look;
  Ref<Particles> effect;
  int coins = 1;

 private:
  void Collect() override;
};

}  // namespace game
