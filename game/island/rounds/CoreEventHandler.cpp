#include "game/island/rounds/CoreEventHandler.h"

#include <stdexcept>

#include "game/island/VortelMaster.h"

namespace game {

static float SecondsOf(const std::string& field) {
  try {
    return GSEvents::Number(field);
  } catch (const std::invalid_argument&) {
    return 0;
  }
}

CoreEventHandler::CoreEventHandler() {
  eventGroupHandlerObjects = {"CORE"};
  commands = {
      {"MODE", {[this](const Fields& fields) {
         vortelMaster->SetMode(fields[0], fields.size() > 1 ? SecondsOf(fields[1]) : 0.3f);
       }}},
      {"PLAY", {[this](const Fields&) { vortelMaster->Play(); }}},
      {"PAUSE", {[this](const Fields& fields) { vortelMaster->Pause(GSEvents::IsTrue(fields[0])); }}},
      {"RESUME", {[this](const Fields&) { vortelMaster->Resume(); }}},
      {"RESET", {[this](const Fields&) { vortelMaster->Reset(); }}},
      {"RESET_LOST", {[this](const Fields&) { vortelMaster->ResetLost(); }}},
      {"RESET_POSITION", {[this](const Fields&) { vortelMaster->ResetPosition(); }}},
      {"TOGGLE_AUTOPLAY",
       {[this](const Fields& fields) { vortelMaster->ToggleAutoPlay(GSEvents::IsTrue(fields[0])); }}},
      {"CHECK_EVENT", {[this](const Fields&) { vortelMaster->CheckStartPopups(); }}},
      {"SET",
       {[this](const Fields& fields) {
          vortelMaster->SetValue(fields[0], GSEvents::WholeNumber(fields[1]), GSEvents::WholeNumber(fields[2]));
        },
        3}},
      {"REVENGE", {[this](const Fields& fields) { vortelMaster->Revenge(fields[0]); }}},
      {"AFTER_ISAD",
       {[this](const Fields& fields) { vortelMaster->AfterIS(GSEvents::IsTrue(fields[1]), fields[0]); }, 2}},
  };
}

}  // namespace game
