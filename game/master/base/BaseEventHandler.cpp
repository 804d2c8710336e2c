#include "game/master/base/BaseEventHandler.h"

#include "base/Text.h"
#include "game/master/base/VortelBase.h"

namespace game {

void BaseEventHandler::OnEventRaised(const std::string& action, const std::string& parameter) {
  const std::vector<std::string> fields = GSEvents::Fields(parameter);
  const std::string& first = fields[0];
  if (action == "RESET") {
    vortelBase->Reset();
  } else if (action == "BUILD") {
    vortelBase->Build(GSEvents::WholeNumber(first));
  } else if (action == "BLOCK") {
    vortelBase->Block(GSEvents::IsTrue(first));
  } else if (action == "ATTACK") {
    vortelBase->Attack(GSEvents::WholeNumber(first));
  } else if (action == "STEAL") {
    vortelBase->Steal();
  } else if (action == "RV_DONE") {
    vortelBase->RVDone(GSEvents::IsTrue(first));
  } else if (action == "SYSTEM") {
    HandleSystem(first, fields.at(1));
  } else if (action != "UPDATE") {
    LogUnknown(action, parameter);
  }
}

void BaseEventHandler::HandleSystem(const std::string& request, const std::string& amount) {
  const auto add = [&](const char* resource) {
    events->TriggerEvent("SYSTEM", "ADD", Format("{}|{}", resource, GSEvents::WholeNumber(amount)));
  };
  if (request == "ADD_COIN") add("COIN");
  if (request == "ADD_CASH") add("CASH");
}

}  // namespace game
