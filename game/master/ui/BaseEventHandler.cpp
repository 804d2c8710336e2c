/*
 * Turns text events into calls on _vortelBase. The parameter is split into fields, and the action
 * decides whether the first one is read as a number, a flag or a request. SYSTEM requests go back
 * out through _events as ADD events.
 */
#include "game/master/ui/BaseEventHandler.h"

#include "base/Text.h"
#include "game/master/base/VortelBase.h"

namespace game {

void BaseEventHandler::OnEventRaised(const std::string& action, const std::string& parameter) {
  const std::vector<std::string> fields = GSEvents::Fields(parameter);
  const std::string& first = fields[0];
  if (action == "RESET") {
    _vortelBase->Reset();
  } else if (action == "BUILD") {
    _vortelBase->Build(std::stoi(first));
  } else if (action == "BLOCK") {
    _vortelBase->Block(GSEvents::IsTrue(first));
  } else if (action == "ATTACK") {
    _vortelBase->Attack(std::stoi(first));
  } else if (action == "STEAL") {
    _vortelBase->Steal();
  } else if (action == "RV_DONE") {
    _vortelBase->RVDone(GSEvents::IsTrue(first));
  } else if (action == "SYSTEM") {
    // Needs a second field: at throws without one, and stoi throws when it is not a number.
    HandleSystem(first, std::stoi(fields.at(1)));
  } else if (action != "UPDATE") {
    // UPDATE is passed over without a log entry.
    LogUnknown(action, parameter);
  }
}

// ADD_COIN with 5 goes out as "COIN|5"; other requests do nothing.
void BaseEventHandler::HandleSystem(const std::string& request, int amount) {
  if (request == "ADD_COIN") _events->TriggerEvent("SYSTEM", "ADD", Format("COIN|{}", amount));
  if (request == "ADD_CASH") _events->TriggerEvent("SYSTEM", "ADD", Format("CASH|{}", amount));
}

}  // namespace game
