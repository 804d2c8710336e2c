#include "game/run/flow/GamePhase.h"

namespace game {
ENUM_NAMES(GamePhase, MAIN_MENU, GAME, SUCCESS, FAILURE, END, BONUSEND)
}  // namespace game
