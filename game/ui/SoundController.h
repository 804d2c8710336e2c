#pragma once

namespace game {

// The player's switch for all sounds.
class SoundController {
 public:
  static bool IsSoundEnabled();
  static void SetSoundEnabled(bool enabled);
};

}  // namespace game
