#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/master/bus/GSEvents.h"

namespace game {

// Base of everything that acts on commands. Hears those that it names while it is awake, each once.
class GSEventHandler : public Component {
 public:
  GSEvents* events = &GSEvents::Tower();              // where it listens and sends; set before it wakes
  std::vector<std::string> eventGroupHandlerObjects;  // whole channels
  std::vector<GSEventData> eventHandlerObjects;       // single actions of others; their parameter does not matter

  virtual void OnEventRaised(const std::string& action, const std::string& parameter);  // the action in capitals
  bool Hears(const std::string& channel, const std::string& action) const;

 protected:
  void LogUnknown(const std::string& action, const std::string& parameter) const;

  // Whoever overrides them calls these.
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
