#pragma once
#include "game/run/pickups/CollectibleBase.h"

namespace game {

// A key that lies on a ring.
class KeyView : public CollectibleBase {
 public:
  Ref<Particles> ps;
  Ref<GameObject> go;  // the model of the key

 protected:
  void OnFrame() override;
  void Collect() override;
};

}  // namespace game
