#pragma once
#include "base/Record.h"

namespace game {

enum class GamePhase {
  MAIN_MENU = 0,  // a level waits for the first touch
  GAME = 1,       // the ball runs
  SUCCESS = 2,
  FAILURE = 3,
  END = 4,       // the level is over and its screens are closed
  BONUSEND = 5,  // the multiplier platforms below the finish
};
const base::EnumNames& NamesOf(GamePhase);

}  // namespace game
