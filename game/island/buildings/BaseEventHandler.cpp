#include "game/island/buildings/BaseEventHandler.h"

#include "base/Text.h"
#include "game/island/buildings/VortelBase.h"

namespace game {

BaseEventHandler::BaseEventHandler() {
  eventGroupHandlerObjects = {"BASE"};
  commands = {
      {"RESET", {[this](const Fields&) { vortelBase->Reset(); }}},
      {"BUILD", {[this](const Fields& fields) { vortelBase->Build(GSEvents::WholeNumber(fields[0])); }, 1}},
      {"BLOCK", {[this](const Fields& fields) { vortelBase->Block(GSEvents::IsTrue(fields[0])); }}},
      {"ATTACK", {[this](const Fields& fields) { vortelBase->Attack(GSEvents::WholeNumber(fields[0])); }, 1}},
      {"STEAL", {[this](const Fields&) { vortelBase->Steal(); }}},
      {"RV_DONE", {[this](const Fields& fields) { vortelBase->RVDone(GSEvents::IsTrue(fields[0])); }}},
      {"SYSTEM", {[this](const Fields& fields) { HandleSystem(fields[0], fields[1]); }, 2}},
      {"UPDATE", {[](const Fields&) {}}},  // the island updates itself
  };
}

void BaseEventHandler::HandleSystem(const std::string& request, const std::string& amount) {
  const auto add = [&](const char* resource) {
    events->TriggerEvent("SYSTEM", "ADD", Format("{}|{}", resource, GSEvents::WholeNumber(amount)));
  };
  if (request == "ADD_COIN") add("COIN");
  if (request == "ADD_CASH") add("CASH");
}

}  // namespace game
