#pragma once
#include <string>

namespace game {
enum class LevelType;

// The level's title for the player: "LEVEL 16", or "BOSS LEVEL".
std::string LevelTitle(LevelType type, int number);

}  // namespace game
