/*
 * Builds the text for a client that is not ready and throws it. GetReadyClient relies on
 * ThrowNotReady not returning, since it would otherwise hand out a null client.
 */
#include "server/core/calls/ReadyClient.h"

#include "base/Errors.h"
#include "server/core/SimpleName.h"

namespace server {

std::string DescribeNotReady(const std::type_info& client) {
  return base::Format(
      "{} is not initialized. Nakama is not initialized yet, or this client failed to initialize (see the log): await "
      "INakamaApiService.InitializeAsync() and check its result, or use INakamaApiService.SubscribeOnInitCompleted.",
      SimpleName(client));
}

void ThrowNotReady(const std::type_info& client) { throw base::InvalidOperation(DescribeNotReady(client)); }

}  // namespace server
