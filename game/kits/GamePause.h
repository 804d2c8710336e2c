#pragma once

namespace game {

// Stands the game still for as long as anybody has a reason to. Everybody takes back only his own reason, so that
// nobody leaves the game frozen or wakes it for somebody else.
class GamePause {
 public:
  enum class Reason { Offline, Banner, Advert, Settings, Privacy, Leaderboard, Tester, Pictures, Unfocused };
  static void Hold(Reason reason);     // time stands still from now on
  static void Release(Reason reason);  // harmless when it was not held; with the last one, time goes on as before
  static bool IsHeld();
  static bool IsHeldBy(Reason reason);
};

}  // namespace game
