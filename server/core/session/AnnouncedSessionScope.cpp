/*
 * Asks the registered API service for the scope of an announced account. The result is empty
 * without a service or if it does not implement IAnnouncedSessionScope.
 */
#include "server/core/session/AnnouncedSessionScope.h"

#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaApiService.h"

namespace server {

std::optional<base::CancellationToken> AnnouncedSessionScope::TryGet(const std::string& userId) {
  const auto api = sdk::MorvikTevlaServices::TryGet<INakamaApiService>();
  const auto* scopes = dynamic_cast<const IAnnouncedSessionScope*>(api.get());
  return scopes ? scopes->TryGetAnnouncedScope(userId) : std::nullopt;
}

}  // namespace server
