#pragma once
#include "game/tower/CollectibleBase.h"

namespace game {

// A golden hoop round a ring of the tower, made by MidasHandBoostManager. The ball collects its coins in passing.
class MidasRing : public CollectibleBase {
 public:
  Ref<GameObject> look;
  Ref<Particles> effect;
  int coins = 1;

 private:
  void Collect() override;
};

}  // namespace game
