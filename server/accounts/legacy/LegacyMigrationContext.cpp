#include "server/accounts/legacy/LegacyMigrationContext.h"

namespace server {

bool WasGivenUp(const std::exception_ptr& error, const base::CancellationToken& token) {
  return IsCancellation(error) || (error && token.IsCancelled());
}

}  // namespace server
