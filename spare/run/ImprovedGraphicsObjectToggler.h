#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Shows one of two sets of objects. The configuration decides whether it is the set for improved graphics.
class ImprovedGraphicsObjectToggler : public Component {
 public:
  std::vector<Ref<GameObject>> baseGraphicObjects, improvedGraphicObjects;

 protected:
  void OnEnabled() override;
};

}  // namespace game
