/*
 * Builds and throws the error for a client that is used before it is ready.
 */
#include "server/core/ReadyClient.h"

#include "base/Errors.h"
#include "base/Text.h"

namespace server {

std::string DescribeNotReady(const std::type_info& client) {
  const std::string name = base::TypeName(client);
  // Keeps what follows the last colon. Without a colon, rfind returns npos, and npos + 1 is 0, so
  // the whole name stays.
  return base::Format(
      "{} is not initialized. Nakama is not initialized yet, or this client failed to initialize (see the log): await "
      "INakamaApiService.InitializeAsync() and check its result, or use INakamaApiService.SubscribeOnInitCompleted.",
      name.substr(name.rfind(':') + 1));
}

void ThrowNotReady(const std::type_info& client) { throw base::InvalidOperation(DescribeNotReady(client)); }

}  // namespace server
