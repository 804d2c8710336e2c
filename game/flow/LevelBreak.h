#pragma once

namespace game {

// Remembers whether the break between two runs was long: besides the usual screens after a win, the player saw a chest,
// a promotion or a growing country. Offers that can wait then come one level later, so that the player can play.
// Nothing is stored: after a restart of the game, the break counts as short.
class LevelBreak {
 public:
  inline static bool delaysOffers = false;  // set at the program start; false: all offers come at once
  static bool IsTooLongForOffers() { return delaysOffers && isLong; }  // true: an offer that can wait must wait

  static void Prolong() { isLong = true; }  // call when such a screen opens
  static bool IsLong() { return isLong; }
  static void End() { isLong = false; }  // the GameManager calls it when the next run starts

 private:
  inline static bool isLong = false;
};

}  // namespace game
