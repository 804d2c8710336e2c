#include "game/common/Game.h"
