#pragma once
#include "game/tower/CollectibleBase.h"

namespace game {

// A key on a ring.
class KeyView : public CollectibleBase {
 public:
  Ref<Particles> ps;
  Ref<GameObject> go;  // its model

 protected:
  void OnFrame() override;
  void Collect() override;
};

}  // namespace game
