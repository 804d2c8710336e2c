#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/common/Game.h"
#include "game/parts/islandcommands/GSEvents.h"

namespace game {

// Base class for handlers of commands. While it is active, it receives the commands of its channels, each once. A
// handler lists the actions that it knows:
//
//   DoorHandler::DoorHandler() {
//     eventGroupHandlerObjects = {"DOOR"};
//     commands = {{"CLOSE", {[this](const Fields&) { door->Close(); }}},
//                 {"OPEN", {[this](const Fields& fields) { door->Open(GSEvents::Number(fields[0])); }, 1}}};
//   }
class GSEventHandler : public Component {
 public:
  using Fields = std::vector<std::string>;  // of the parameter; at least one, which may be empty
  struct Command {
    std::function<void(const Fields& fields)> run;
    // If the parameter has fewer fields, an error is logged and `run` is not called. An empty parameter counts as 0.
    std::size_t leastFields = 0;
  };

  GSEvents* events = &GSEvents::Tower();              // the bus to use; set it before the object becomes active
  std::vector<std::string> eventGroupHandlerObjects;  // receives whole channels
  std::vector<GSEventData> eventHandlerObjects;       // receives single actions of other channels; eventParam is unused
  std::map<std::string, Command> commands;            // by action, in upper case

  // Runs the command of this action, or logs that there is none. `action` is in upper case.
  virtual void OnEventRaised(const std::string& action, const std::string& parameter);
  bool Hears(const std::string& channel, const std::string& action) const;

 protected:
  // Overrides must call these.
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
