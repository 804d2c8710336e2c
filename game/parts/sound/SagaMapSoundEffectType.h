#pragma once
#include "base/Record.h"

namespace game {

// The sounds of the game's events. Each entry names a file in assets/sounds. The sounds of the second mode are in
// assets/tables/island/sounds.json.
enum class SagaMapSoundEffectType {
  Select = 0,  // buttons and other taps
  Bounce = 1,  // the ball on the map, chests that hop
  Play = 2,    // a level begins
  SmallStar = 3,
  ChestOpenning = 4,
  BigStar = 5,      // a new league, ball or prize
  CoinCollect = 6,  // coins in a level, and coins that are being counted
  GoldPlatform = 7,
  Splash = 8,  // the ball lands on a ring
  Pass = 9,    // the ball falls past a ring; the pitch rises with each ring
  Death = 10,
  FeverStart = 11,
  Combo = 12,  // the ball breaks the ring on which it lands, in fever or in a boost
  BonusEnd = 13,
  Finish = 14,   // the level is won
  Collect = 15,  // keys, letters, boosters, and the things that missions ask for
  Swoosh = 16,   // popups, pages, and turning the view
  // In addition to Combo when a ball in fever breaks a ring, and at the last platform of the bonus end. Only if
  // SoundsList::FeverBreakSound is true.
  FeverBreak = 17,
};
const base::EnumNames& NamesOf(SagaMapSoundEffectType);

}  // namespace game
