/*
 * Turns commands raised on the bus into calls on GSSound: the action chooses the call, and the
 * fields cut from the parameter become its arguments. Where a later field is required it is read
 * with at(), so a command without it throws instead of playing.
 */
#include "game/master/ui/GSSoundHandler.h"

#include <stdexcept>

#include "game/master/ui/GSSound.h"

namespace game {

void GSSoundHandler::OnEventRaised(const std::string& action, const std::string& parameter) {
  const std::vector<std::string> fields = GSEvents::Fields(parameter);
  const auto number = [&](std::size_t i) { return GSEvents::Number(fields.at(i)); };
  if (action == "PLAY_SFX") {
    sound->PlaySFX(fields[0], fields.size() > 1 ? number(1) : -1);
  } else if (action == "PLAY_SFX_RANDOM") {
    sound->PlayRandomSFX(fields[0], GSEvents::WholeNumber(fields.at(1)), GSEvents::WholeNumber(fields.at(2)));
  } else if (action == "PLAY_BGM") {
    sound->PlayBGM(fields[0], true, fields.at(1));
  } else if (action == "STOP_BGM") {
    if (parameter.empty()) throw std::invalid_argument("the track is missing");
    sound->StopBGM(fields[0]);
  } else if (action == "STOP_ALL_BGM") {
    sound->StopAllBGM();
  } else if (action == "STOP_ALL") {
    sound->StopAll();
  } else if (action == "PLAY_HAPTIC") {
    // The two numbers count only as a pair: any number of fields other than three passes 0 for
    // both.
    const bool isLong = fields.size() == 3;
    const auto type = static_cast<GSSoundData::HapticType>(GSEvents::WholeNumber(fields[0]));
    sound->PlayHaptics(isLong ? number(1) : 0, isLong ? number(2) : 0, type);
  } else {
    LogUnknown(action, parameter);
  }
}

}  // namespace game
