#pragma once
#include "base/Record.h"

namespace game {

// The cues of the game. Each names a sound in assets/sounds.
enum class SagaMapSoundEffectType {
  Select = 0,
  Bounce = 1,
  Play = 2,
  SmallStar = 3,
  ChestOpenning = 4,
  BigStar = 5,
  CoinCollect = 6,
  GoldPlatform = 7,
  Splash = 8,
  Pass = 9,
  Death = 10,
  FeverStart = 11,
  Combo = 12,
  BonusEnd = 13,
  Finish = 14,
  Collect = 15,
  Swoosh = 16,
  FeverBreak = 17,
};
const base::EnumNames& NamesOf(SagaMapSoundEffectType);

}  // namespace game
