#pragma once
#include "game/master/bus/GSEventHandler.h"

namespace game {
class GSSound;

// Handles the channel "SOUND".
class GSSoundHandler : public GSEventHandler {
 public:
  Ref<GSSound> sound;
  GSSoundHandler() { eventGroupHandlerObjects = {"SOUND"}; }

 private:
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
};

}  // namespace game
