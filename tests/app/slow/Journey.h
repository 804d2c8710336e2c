#pragma once
#include <functional>
#include <string>

#include "app/DrivenGame.h"
#include "game/config/LevelType.h"
#include "tests/app/OwnProcess.h"

// Players who go from level to level as people do.

struct Attempt {
  int level = 0;  // reached on the path
  game::LevelType type = game::LevelType::NORMAL;
  bool isWon = false;
  bool isSameLevel = true;  // from its first moment to its last
};

// Until the level is reached, or `ended`, which hears of each attempt, finds a fault. Returns what went wrong, or
// nothing.
std::string PlayLevels(app::DrivenGame& game, int last, const std::function<std::string(const Attempt&)>& ended);

// A new player in a game of his own.
class Player : public OwnProcess {
 public:
  Player(const std::string& name, float reactionSeconds, float errorDegrees,
         const std::function<std::string(app::DrivenGame&)>& play);
};
