#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// Gives an object of the island a tag, such as "building0", by which panels and effects find the object.
class GSUIWorldTag : public Component {
 public:
  std::string tag;
  const std::string& GetTag() const { return tag; }
};

}  // namespace game
