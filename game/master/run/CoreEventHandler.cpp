#include "game/master/run/CoreEventHandler.h"

#include <stdexcept>

#include "game/master/VortelMaster.h"

namespace game {

static float SecondsOf(const std::string& field) {
  try {
    return GSEvents::Number(field);
  } catch (const std::invalid_argument&) {
    return 0;
  }
}

void CoreEventHandler::OnEventRaised(const std::string& action, const std::string& parameter) {
  const std::vector<std::string> fields = GSEvents::Fields(parameter);
  const std::string& first = fields[0];
  if (action == "MODE") {
    vortelMaster->SetMode(first, fields.size() > 1 ? SecondsOf(fields[1]) : 0.3f);
  } else if (action == "PLAY") {
    vortelMaster->Play();
  } else if (action == "PAUSE") {
    vortelMaster->Pause(GSEvents::IsTrue(first));
  } else if (action == "RESUME") {
    vortelMaster->Resume();
  } else if (action == "RESET") {
    vortelMaster->Reset();
  } else if (action == "RESET_LOST") {
    vortelMaster->ResetLost();
  } else if (action == "RESET_POSITION") {
    vortelMaster->ResetPosition();
  } else if (action == "TOGGLE_AUTOPLAY") {
    vortelMaster->ToggleAutoPlay(GSEvents::IsTrue(first));
  } else if (action == "CHECK_EVENT") {
    vortelMaster->CheckStartPopups();
  } else if (action == "SET") {
    vortelMaster->SetValue(first, GSEvents::WholeNumber(fields.at(1)), GSEvents::WholeNumber(fields.at(2)));
  } else if (action == "REVENGE") {
    vortelMaster->Revenge(first);
  } else if (action == "AFTER_ISAD") {
    vortelMaster->AfterIS(GSEvents::IsTrue(fields.at(1)), first);
  } else {
    LogUnknown(action, parameter);
  }
}

}  // namespace game
