#pragma once
#include <string>

namespace game {

// For testers: who the rivals are, and what they have.
class WorldV3DebugOptions {
 public:
  static std::string RowOf(int rivalId);  // his name, and below it his countries; empty when he is gone
};

}  // namespace game
