#pragma once
#include "game/parts/islandcommands/GSEventHandler.h"

namespace game {
class VortelMaster;

// Handles the commands of the channel "CORE" (docs/commands.md). They change the screen of the mode, and control its
// rounds.
class CoreEventHandler : public GSEventHandler {
 public:
  Ref<VortelMaster> vortelMaster;
  CoreEventHandler();
};

}  // namespace game
