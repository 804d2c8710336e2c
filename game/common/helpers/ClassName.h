#pragma once
#include <string_view>

namespace game {

// Returns "BallMotor" for game::BallMotor. For log messages, and for templates that are named after a class.
template <class T>
constexpr std::string_view ClassName() {
  std::string_view name = __PRETTY_FUNCTION__;  // "... [T = game::BallMotor]"
  name.remove_suffix(1);
  return name.substr(name.find_last_of(" :") + 1);
}

}  // namespace game
