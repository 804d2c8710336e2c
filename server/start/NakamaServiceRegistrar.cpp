/*
 * Undoes the registrations of one start in reverse order through their stored callbacks, and stops
 * as soon as that start is no longer the current one.
 */
#include "server/start/NakamaServiceRegistrar.h"

#include <ranges>
#include <utility>

#include "server/core/tracking/NakamaLogger.h"

namespace server {

void NakamaServiceRegistrar::RemoveOwnedRegistrations() {
  // Emptied first, so a second call finds nothing to remove.
  const auto owned = std::exchange(owned_, {});
  for (const OwnedServiceRegistration& one : std::views::reverse(owned)) {
    if (!isCurrent_(generation_)) return;
    try {
      one.removeIfOwned();
    } catch (...) {
      NakamaLogger::Server().Exception(std::current_exception(),
                                       "Failed to unregister " + one.contract + "; continuing package shutdown");
    }
  }
}

}  // namespace server
