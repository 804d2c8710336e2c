#pragma once
#include <functional>
#include <string>

#include "app/DrivenGame.h"
#include "game/common/config/LevelType.h"
#include "tests/engine/OwnProcess.h"

// Players who go from level to level like people.

struct Attempt {
  int level = 0;  // on the path
  game::LevelType type = game::LevelType::NORMAL;
  bool isWon = false;
  bool isSameLevel = true;  // the level did not change during the attempt
};

// Plays until level `last` is reached, or `ended` returns an error; it is called after each attempt. Returns the error,
// or an empty text.
std::string PlayLevels(app::DrivenGame& game, int last, const std::function<std::string(const Attempt&)>& ended);

// A new player in a separate game.
class Player : public OwnProcess {
 public:
  Player(const std::string& name, float reactionSeconds, float errorDegrees,
         const std::function<std::string(app::DrivenGame&)>& play);
};
