#pragma once
#include "game/Game.h"

namespace game {

// What flies to this object lands on that picture.
class GSUICollectorTarget : public Component {
 public:
  Ref<Picture> targetImage;
  const Ref<Picture>& GetTarget() const { return targetImage; }
};

}  // namespace game
