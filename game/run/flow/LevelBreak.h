#pragma once

namespace game {

// Remembers whether the break between two runs was long: besides the usual screens after a win, the player saw another
// screen, such as a chest, a promotion, a growing country or an offer. Screens that can wait check this first, and come
// at a later level. Nothing is stored: after a restart of the game, the break counts as short.
class LevelBreak {
 public:
  inline static bool delaysOffers = false;  // set at the program start; false: no offer waits
  static bool IsTooLongForOffers() { return delaysOffers && isLong; }  // true: an offer that can wait must wait

  static void Prolong() { isLong = true; }  // call when such a screen opens
  static bool IsLong() { return isLong; }
  static void End() { isLong = hasLevelOffer = false; }  // the GameManager calls it when the next run starts

  // The offer of a bonus or boss level prolongs the break, too, but does not wait for a later level because of itself:
  // a player who accepts the level and leaves it before it begins sees the offer again.
  static void ProlongByLevelOffer() { isLong = hasLevelOffer = true; }
  static bool HasLevelOffer() { return hasLevelOffer; }

 private:
  inline static bool isLong = false, hasLevelOffer = false;
};

}  // namespace game
