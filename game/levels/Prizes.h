#pragma once

namespace game {

// What levels pay in coins, from "tables/rewards.json". Most prizes grow with the player's progress, so that they keep
// their worth, but never while a level is played.
struct Prizes {
  // A prize of the first levels, as it is now: a multiple of 5, and never less than `coins`.
  static int Grown(int coins);
  static int Win();          // each won level; does not grow
  static int Boss();         // the crown of a boss level
  static int Bonus();        // the pile at the end of a bonus level
  static int MidasRing();    // a ring that the booster "Midas hand" has gilded; does not grow
  static int AdvertBreak();  // after an advert that interrupts the game; does not grow
};

}  // namespace game
