#include "server/auth/IdentityPlatformAccount.h"

#include "base/Time.h"

namespace server {

base::SharedTask<std::string> IdentityPlatformAccount::ReadAsync(std::shared_ptr<sdk::IIdentityService> identityService,
                                                                 std::string providerId, std::int64_t budget,
                                                                 base::CancellationToken token) {
  const auto provider = identityService ? identityService->GetUserAuthProvider(providerId) : nullptr;
  if (!provider) co_return "";
  const double end = base::Uptime() + static_cast<double>(budget) / 1000;
  for (;;) {
    const std::string id = provider->IsAuthenticated() ? provider->GetCachedUserId() : "";
    if (!id.empty() || base::Uptime() >= end) co_return id;
    co_await base::Delay(PollInterval, token);
  }
}

}  // namespace server
