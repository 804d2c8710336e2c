#pragma once

namespace game {

// Pauses the game as long as at least one reason is held. Release only your own reason: then the game neither stays
// frozen nor resumes too early.
class GamePause {
 public:
  enum class Reason { Offline, Banner, Advert, Settings, Privacy, Leaderboard, Tester, Pictures, Unfocused };
  static void Hold(Reason reason);  // pauses at once
  static void Release(
      Reason reason);  // does nothing if the reason is not held; releasing the last one resumes the game
  static bool IsHeld();
  static bool IsHeldBy(Reason reason);
};

}  // namespace game
