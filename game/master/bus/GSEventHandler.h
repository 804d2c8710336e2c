#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/master/bus/GSEvents.h"

namespace game {

// Base of everything that acts on commands. Hears those of its channels while it is awake.
class GSEventHandler : public Component {
 public:
  GSEvents* events = &GSEvents::Tower();  // where it listens and sends
  std::vector<std::string> channels;      // in capitals; set before it wakes up

  virtual void OnEventRaised(const std::string& action, const std::string& parameter) = 0;  // the action in capitals
  bool HearsChannel(const std::string& channel) const;

 protected:
  void LogUnknown(const std::string& action, const std::string& parameter) const;

  // Whoever overrides them calls these.
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
