#include "server/accounts/legacy/LegacyMigrationContext.h"

namespace server {

bool WasGivenUp(const std::exception_ptr& error, const base::CancellationToken& token) {
  return error && (token.IsCancelled() || base::As<base::Cancelled>(error));
}

}  // namespace server
