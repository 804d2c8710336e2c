#include "game/island/panels/GSSoundHandler.h"

#include "game/island/panels/GSSound.h"

namespace game {

GSSoundHandler::GSSoundHandler() {
  eventGroupHandlerObjects = {"SOUND"};
  commands = {
      {"PLAY_SFX", {[this](const Fields& fields) {
         sound->PlaySFX(fields[0], fields.size() > 1 ? GSEvents::Number(fields[1]) : -1);
       }}},
      {"PLAY_SFX_RANDOM",
       {[this](const Fields& fields) {
          sound->PlayRandomSFX(fields[0], GSEvents::WholeNumber(fields[1]), GSEvents::WholeNumber(fields[2]));
        },
        3}},
      {"PLAY_BGM", {[this](const Fields& fields) { sound->PlayBGM(fields[0], true, fields[1]); }, 2}},
      {"STOP_BGM", {[this](const Fields& fields) { sound->StopBGM(fields[0]); }, 1}},
      {"STOP_ALL_BGM", {[this](const Fields&) { sound->StopAllBGM(); }}},
      {"STOP_ALL", {[this](const Fields&) { sound->StopAll(); }}},
      {"PLAY_HAPTIC", {[this](const Fields& fields) { PlayHaptic(fields); }, 1}},
  };
}

void GSSoundHandler::PlayHaptic(const Fields& fields) {
  const bool isLong = fields.size() == 3;
  const auto type = static_cast<GSSoundData::HapticType>(GSEvents::WholeNumber(fields[0]));
  sound->PlayHaptics(isLong ? GSEvents::Number(fields[1]) : 0, isLong ? GSEvents::Number(fields[2]) : 0, type);
}

}  // namespace game
