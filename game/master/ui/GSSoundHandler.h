#pragma once
#include "game/master/bus/GSEventHandler.h"

namespace game {
class GSSound;

// Handles the channel "SOUND".
class GSSoundHandler : public GSEventHandler {
 public:
  Ref<GSSound> sound;
  GSSoundHandler();

 private:
  void PlayHaptic(const Fields& fields);  // type, seconds, seconds between pulses; a single pulse without the last two
};

}  // namespace game
