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
  NakamaLogger::Linking().DebugTag(tag, "ProviderManager is null: {}", handler ? "False" : "True");
  return handler ? handler->Providers().GetAuthenticator(loginType) : nullptr;
}

}  // namespace server
