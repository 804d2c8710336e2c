#include "server/core/ReadyClient.h"

#include "base/Errors.h"
#include "base/Text.h"

namespace server {

void ThrowNotReady(const std::type_info& client) {
  const std::string name = base::TypeName(client);
  throw base::InvalidOperation(
      base::Format("{} is not initialized. Nakama is not initialized yet, or this client failed to initialize (see the "
                   "log): await INakamaApiService.InitializeAsync() and check its result, or use "
                   "INakamaApiService.SubscribeOnInitCompleted.",
                   name.substr(name.rfind(':') + 1)));
}

}  // namespace server
