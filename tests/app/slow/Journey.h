#pragma once
#include <functional>
#include <string>

#include "app/DrivenGame.h"
#include "game/config/LevelType.h"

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

// A new player in a game and a process of his own: games draw, and leave things behind. Several play at the same time.
class Player {
 public:
  Player(const std::string& name, float reactionSeconds, float errorDegrees,
         const std::function<std::string(app::DrivenGame&)>& play);
  std::string Result();  // what `play` returned; waits for it

 private:
  std::string file_;
  int process_;
};
