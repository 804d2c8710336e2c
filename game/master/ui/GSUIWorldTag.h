#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Names a thing of the world, so that the interface can find it.
class GSUIWorldTag : public Component {
 public:
  std::string tag;
  const std::string& GetTag() const { return tag; }
};

}  // namespace game
