#include "game/master/bus/GSEventHandler.h"

#include <algorithm>

#include "base/Log.h"

namespace game {

void GSEventHandler::OnEnabled() { events->RegisterListener(*this); }

void GSEventHandler::OnDisabled() { events->UnregisterListener(*this); }

bool GSEventHandler::Hears(const std::string& channel, const std::string& action) const {
  const auto isIt = [&](const GSEventData& one) { return one.eventType == channel && one.eventAction == action; };
  return std::ranges::find(eventGroupHandlerObjects, channel) != eventGroupHandlerObjects.end() ||
         std::ranges::any_of(eventHandlerObjects, isIt);
}

void GSEventHandler::LogUnknown(const std::string& action, const std::string& parameter) const {
  LogWarning("{} does not know the command {} {}", LogName(), action, parameter);
}

}  // namespace game
