#pragma once
#include <string>

namespace game {

// For testers: who the rivals are, and what they have.
class WorldV3DebugOptions {
 public:
  static std::string Rows();  // a name, and below it the countries
};

}  // namespace game
