#pragma once
#include "game/master/bus/GSEventHandler.h"

namespace game {
class VortelBase;

// Acts on the channel "BASE".
class BaseEventHandler : public GSEventHandler {
 public:
  Ref<VortelBase> vortelBase;
  BaseEventHandler() { eventGroupHandlerObjects = {"BASE"}; }
  void HandleSystem(const std::string& request, int amount);  // "ADD_CASH"

 private:
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
};

}  // namespace game
