#pragma once
#include <string>

namespace game {

// Information about the rivals, for testers.
class WorldV3DebugOptions {
 public:
  static std::string RowOf(int rivalId);  // name, and countries in the next line; empty for a removed rival
};

}  // namespace game
