#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Names an object of the world for the interface.
class GSUIWorldTag : public Component {
 public:
  std::string tag;
  const std::string& GetTag() const { return tag; }
};

}  // namespace game
