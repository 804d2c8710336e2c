#include "server/accounts/AccountNeeds.h"

#include "base/Errors.h"
#include "server/accounts/IAccountClient.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/tracking/NakamaLogger.h"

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

base::SharedTask<Account> AccountNeeds::ReadAccountAsync(std::int64_t milliseconds, base::CancellationToken token,
                                                         std::optional<std::string> sessionToken) const {
  const auto read = [from = server, sessionToken](base::CancellationToken limit) {
    return GetReadyClient<IAccountClient>(*from)->GetAccountAsync(std::move(limit), sessionToken);
  };
  return WithinTimeAsync<Account>(milliseconds, read, std::move(token));
}

}  // namespace server
