#pragma once
#include "game/run/pickups/CollectibleBase.h"

namespace game {

// A key for the chest room, in the tower.
class ChestRoomKey : public CollectibleBase {
 public:
  Ref<Transform> model;  // floats and faces the camera; may be null
  Ref<Particles> pickFX;

 private:
  void OnStart() override;
  void OnLateFrame() override;
  void Collect() override;
};

}  // namespace game
