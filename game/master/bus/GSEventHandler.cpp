#include "game/master/bus/GSEventHandler.h"

#include <algorithm>

#include "base/Log.h"

namespace game {

void GSEventHandler::OnEnabled() { events->listeners_.push_back(this); }

void GSEventHandler::OnDisabled() {
  std::ranges::replace(events->listeners_, Ref<GSEventHandler>(this), Ref<GSEventHandler>());
  events->RemoveGone();
}

bool GSEventHandler::HearsChannel(const std::string& channel) const {
  return std::ranges::find(channels, channel) != channels.end();
}

void GSEventHandler::LogUnknown(const std::string& action, const std::string& parameter) const {
  LogWarning("{} does not know the command {} {}", LogName(), action, parameter);
}

}  // namespace game
