#include "server/accounts/legacy/LegacyMigrationContext.h"

namespace server {

bool LeadsTo(const std::string& deviceId, const Account& account) {
  return !deviceId.empty() && std::ranges::find(account.Devices, deviceId, &Device::Id) != account.Devices.end();
}

bool WasGivenUp(const std::exception_ptr& error, const base::CancellationToken& token) {
  return IsCancellation(error) || (error && token.IsCancelled());
}

}  // namespace server
