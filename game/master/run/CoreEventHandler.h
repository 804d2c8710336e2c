#pragma once
#include "game/master/bus/GSEventHandler.h"

namespace game {
class VortelMaster;

// Handles the channel "CORE".
class CoreEventHandler : public GSEventHandler {
 public:
  Ref<VortelMaster> vortelMaster;
  CoreEventHandler();
};

}  // namespace game
