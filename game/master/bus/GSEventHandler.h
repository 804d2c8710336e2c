#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/master/bus/GSEvents.h"

namespace game {

// Base class for handlers of commands. While it is active, it receives the commands listed below, each once.
class GSEventHandler : public Component {
 public:
  GSEvents* events = &GSEvents::Tower();              // the bus to use; set it before the object becomes active
  std::vector<std::string> eventGroupHandlerObjects;  // receives whole channels
  std::vector<GSEventData> eventHandlerObjects;  // receives single actions of other channels; the parameter is ignored

  virtual void OnEventRaised(const std::string& action, const std::string& parameter);  // `action` is in upper case
  bool Hears(const std::string& channel, const std::string& action) const;

 protected:
  void LogUnknown(const std::string& action, const std::string& parameter) const;

  // Overrides must call these.
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
