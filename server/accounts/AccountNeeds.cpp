#include "server/accounts/AccountNeeds.h"

#include "base/Errors.h"
#include "server/core/NakamaLogger.h"

namespace server {

const AccountNeeds& AccountNeeds::Checked() const {
  base::Given(server.get(), "server");
  base::Given(settings.get(), "settings");
  base::Given(identityService.get(), "identityService");
  base::Given(handler.get(), "authHandler");
  base::Given(trackerRegistry.get(), "trackerRegistry");
  return *this;
}

std::shared_ptr<INakamaAuthenticator> AccountNeeds::GetAuthenticator(const char* tag, NakamaLoginType loginType) const {
  const auto manager = handler ? handler->ProviderManager() : nullptr;
  NakamaLogger::Linking().DebugTag(tag, "ProviderManager is null: {}", manager ? "False" : "True");
  return manager ? manager->GetAuthenticator(loginType) : nullptr;
}

}  // namespace server
