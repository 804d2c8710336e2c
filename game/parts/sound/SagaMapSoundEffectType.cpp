/*
 * Lists the names of the sound types in the order of their values.
 */
#include "game/parts/sound/SagaMapSoundEffectType.h"

namespace game {
ENUM_NAMES(SagaMapSoundEffectType, Select, Bounce, Play, SmallStar, ChestOpenning, BigStar, CoinCollect, GoldPlatform,
           Splash, Pass, Death, FeverStart, Combo, BonusEnd, Finish, Collect, Swoosh, FeverBreak)
}  // namespace game
