#include "game/master/bus/GSEventHandler.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Log.h"

namespace game {
using base::IsSameInAnyCase;

void GSEventHandler::OnEnabled() { events->RegisterListener(*this); }

void GSEventHandler::OnDisabled() { events->UnregisterListener(*this); }

void GSEventHandler::OnEventRaised(const std::string&, const std::string&) {}

bool GSEventHandler::Hears(const std::string& channel, const std::string& action) const {
  const auto isChannel = [&](const std::string& one) { return IsSameInAnyCase(one, channel); };
  const auto isAction = [&](const GSEventData& one) {
    return isChannel(one.eventType) && IsSameInAnyCase(one.eventAction, action);
  };
  return std::ranges::any_of(eventGroupHandlerObjects, isChannel) || std::ranges::any_of(eventHandlerObjects, isAction);
}

void GSEventHandler::LogUnknown(const std::string& action, const std::string& parameter) const {
  LogWarning("{} does not know the command {} {}", LogName(), action, parameter);
}

}  // namespace game
