#pragma once
#include <string>

namespace game {
enum class LevelType;

// What the player calls a level: "LEVEL 16", or "BOSS LEVEL".
std::string LevelTitle(LevelType type, int number);

}  // namespace game
