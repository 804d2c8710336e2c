#pragma once
#include "game/run/pickups/CollectibleBase.h"

namespace game {

// A pick-up of a mission level.
class MissionPickUp : public CollectibleBase {
 public:
  Ref<Transform> container;  // the visible part
  Ref<Particles> fx;

 private:
  void Collect() override;
};

}  // namespace game
