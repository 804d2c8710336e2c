#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {

// Alternative effects of the ball: `feverCharging` while its fever charges, `feverFull` and `feverTrails` in fever.
class BallFeverVFXVariants : public Component {
 public:
  struct Variant {
    std::string name = {};
    Ref<Particles> feverCharging = {}, feverFull = {};
    std::vector<Ref<GameObject>> feverTrails = {};
  };
  std::vector<Variant> variants;

  // Returns null if there is no such variant.
  const Variant* Get(int index) const {
    const bool known = index >= 0 && index < static_cast<int>(variants.size());
    return known ? &variants[static_cast<std::size_t>(index)] : nullptr;
  }
};

}  // namespace game
