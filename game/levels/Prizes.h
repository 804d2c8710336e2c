#pragma once

namespace game {

// Prizes in coins that grow with the player's progress, so that they keep their worth. The numbers are in
// "tables/rewards.json". Prizes do not change while a level is played.
struct Prizes {
  static int Grown(
      int coins);      // a prize of the first levels, as it is now; a multiple of 5, and never less than `coins`
  static int Boss();   // the crown of a boss level
  static int Bonus();  // the pile at the end of a bonus level
};

}  // namespace game
