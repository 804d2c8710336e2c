#pragma once
#include <string>

namespace game {

std::string PercentText(int percent);  // "35%", as the player's language writes it

}  // namespace game
