#pragma once
#include "game/tower/CollectibleBase.h"

namespace game {

// A coin on a ring that the midas hand has touched.
class MidasRing : public CollectibleBase {
 public:
  Ref<GameObject> look;
  Ref<Particles> effect;
  int coins = 1;

 private:
  void Collect() override;
};

}  // namespace game
