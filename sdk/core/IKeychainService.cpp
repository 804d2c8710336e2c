#include "sdk/core/IKeychainService.h"

#include "base/Time.h"

namespace sdk {

base::SharedTask<> IKeychainService::WaitForReady(double timeoutSeconds, base::CancellationToken token) {
  const auto self = weak_from_this().lock();  // keeps the object until the wait ends
  const double end = base::Uptime() + timeoutSeconds;
  while (!IsReady()) {
    if (base::Uptime() >= end) throw base::Cancelled({}, "The keychain was not ready in time.");
    co_await base::Delay(100, token);
  }
}

}  // namespace sdk
