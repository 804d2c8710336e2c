#include "game/parts/islandcommands/GSEventHandler.h"

#include <algorithm>
#include <stdexcept>

#include "base/Letters.h"
#include "base/Log.h"

namespace game {
using base::IsSameInAnyCase;

void GSEventHandler::OnEnabled() { events->RegisterListener(*this); }

void GSEventHandler::OnDisabled() { events->UnregisterListener(*this); }

void GSEventHandler::OnEventRaised(const std::string& action, const std::string& parameter) {
  const auto command = commands.find(action);
  if (command == commands.end()) {
    return LogWarning("{} does not know the command {} {}", LogName(), action, parameter);
  }
  const Fields fields = GSEvents::Fields(parameter);
  const std::size_t count = parameter.empty() ? 0 : fields.size();
  if (count < command->second.leastFields) throw std::invalid_argument("a field is missing");
  command->second.run(fields);
}

bool GSEventHandler::Hears(const std::string& channel, const std::string& action) const {
  const auto isChannel = [&](const std::string& one) { return IsSameInAnyCase(one, channel); };
  const auto isAction = [&](const GSEventData& one) {
    return isChannel(one.eventType) && IsSameInAnyCase(one.eventAction, action);
  };
  return std::ranges::any_of(eventGroupHandlerObjects, isChannel) || std::ranges::any_of(eventHandlerObjects, isAction);
}

}  // namespace game
