#pragma once

namespace game {

// Remembers whether the break between two runs was long: the player was shown a chest, a promotion or a growing country
// on top of what follows every win. Whatever can come a level later reads it, so that the player gets to play.
// Nothing is stored: after a new start of the game, the break counts as short.
class LevelBreak {
 public:
  static void Prolong() { isLong = true; }  // call it when such a screen opens
  static bool IsLong() { return isLong; }
  static void End() { isLong = false; }  // the GameManager calls it when the next run starts

 private:
  inline static bool isLong = false;
};

}  // namespace game
