#pragma once
#include "game/tower/CollectibleBase.h"

namespace game {

// What the player collects in a mission level.
class MissionPickUp : public CollectibleBase {
 public:
  Ref<Transform> container;  // what is seen
  Ref<Particles> fx;

 private:
  void Collect() override;
};

}  // namespace game
