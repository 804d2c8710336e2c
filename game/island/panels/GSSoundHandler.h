#pragma once
#include "game/parts/islandcommands/GSEventHandler.h"

namespace game {
class GSSound;

// Handles the commands of the channel "SOUND" (docs/commands.md). They play sounds and music, and let the phone
// vibrate.
class GSSoundHandler : public GSEventHandler {
 public:
  Ref<GSSound> sound;
  GSSoundHandler();

 private:
  // `fields`: type, duration in seconds, seconds between two pulses. With only a type: a single pulse.
  void PlayHaptic(const Fields& fields);
};

}  // namespace game
