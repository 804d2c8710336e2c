#pragma once
#include <string>

namespace game {
enum class LevelType;

// Returns the title that the player sees: "LEVEL 16", or "BOSS LEVEL".
std::string LevelTitle(LevelType type, int number);

}  // namespace game
