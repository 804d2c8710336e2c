#pragma once
#include <string>

namespace game {

// Returns "35%" as the player's language writes it.
std::string PercentText(const std::string& percent);
std::string PercentText(int percent);

}  // namespace game
