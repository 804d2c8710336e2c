#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Names a thing of the world, so that the interface can find it.
class GSUIWorldTag : public Component {
 public:
  std::string _tag;
  const std::string& GetTag() const { return _tag; }
};

}  // namespace game
