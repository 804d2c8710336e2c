#pragma once
#include "game/master/bus/GSEventHandler.h"

namespace game {
class VortelMaster;

// Handles the channel "CORE".
class CoreEventHandler : public GSEventHandler {
 public:
  Ref<VortelMaster> vortelMaster;
  CoreEventHandler() { eventGroupHandlerObjects = {"CORE"}; }

 private:
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
};

}  // namespace game
