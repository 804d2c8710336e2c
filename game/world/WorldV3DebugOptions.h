#pragma once
#include <string>

namespace game {

// Information about the rivals, for testers.
class WorldV3DebugOptions {
 public:
  // Returns the rival's name, and the names of the rival's countries in a second line. Empty for a removed rival.
  static std::string RowOf(int rivalId);
};

}  // namespace game
