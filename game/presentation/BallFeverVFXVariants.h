#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Other looks for the charging and the full fever.
struct BallFeverVFXVariant {
  Ref<Particles> feverCharging = {}, feverFull = {};
  std::vector<Ref<GameObject>> feverTrails = {};
};

class BallFeverVFXVariants : public Component {
 public:
  std::vector<BallFeverVFXVariant> variants;

  // Null when there is no such variant.
  const BallFeverVFXVariant* Get(int index) const {
    const bool known = index >= 0 && index < static_cast<int>(variants.size());
    return known ? &variants[static_cast<std::size_t>(index)] : nullptr;
  }
};

}  // namespace game
