#pragma once

namespace game {

// Pauses the game as long as at least one reason is held. Release only the reason that you have held. Otherwise the
// game stays paused, or continues too early.
class GamePause {
 public:
  enum class Reason { Offline, Banner, Advert, Settings, Privacy, Leaderboard, Tester, Pictures, Unfocused };
  static void Hold(Reason reason);  // pauses at once; has no effect if the reason is already held
  // Does nothing if the reason is not held. The game continues when the last reason is released.
  static void Release(Reason reason);
  static bool IsHeld();
  static bool IsHeldBy(Reason reason);
  static bool IsHeldOnlyBy(Reason reason);
};

}  // namespace game
