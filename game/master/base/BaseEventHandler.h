#pragma once
#include "game/master/bus/GSEventHandler.h"

namespace game {
class VortelBase;

// Handles the channel "BASE".
class BaseEventHandler : public GSEventHandler {
 public:
  Ref<VortelBase> vortelBase;
  BaseEventHandler() { eventGroupHandlerObjects = {"BASE"}; }
  void HandleSystem(const std::string& request, const std::string& amount);  // such as "ADD_CASH", "250"

 private:
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
};

}  // namespace game
