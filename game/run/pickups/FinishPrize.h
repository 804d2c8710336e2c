#pragma once
#include "game/run/pickups/CollectibleBase.h"

namespace game {

// A prize above the finish of boss and bonus levels. The player gets its coins together with those of the win.
class FinishPrize : public CollectibleBase {
 public:
  Ref<Transform> look;
  Ref<Particles> effect;
  int coins = 0;

 private:
  void Collect() override;
};

}  // namespace game
