#pragma once
#include "game/common/Game.h"

namespace game {

// Rewards that fly to this object land on `targetImage`.
class GSUICollectorTarget : public Component {
 public:
  Ref<Picture> targetImage;
  const Ref<Picture>& GetTarget() const { return targetImage; }
};

}  // namespace game
