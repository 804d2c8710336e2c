#include "game/levels/rings/PlatformType.h"

namespace game {
ENUM_NAMES(PlatformType, Begin, Easy, Mid, Hard, Asmr, Boss, Special, Glass, Moving, Flipping, Turning, Switch, Screw,
           Magnetic, InOut, Group, Generated)
}  // namespace game
