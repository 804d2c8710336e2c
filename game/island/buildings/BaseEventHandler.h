#pragma once
#include "game/parts/islandcommands/GSEventHandler.h"

namespace game {
class VortelBase;

// Handles the commands of the channel "BASE" (docs/commands.md). They act on the player's island and the islands of
// rivals.
class BaseEventHandler : public GSEventHandler {
 public:
  Ref<VortelBase> vortelBase;
  BaseEventHandler();
  void HandleSystem(const std::string& request, const std::string& amount);  // such as "ADD_CASH", "250"
};

}  // namespace game
