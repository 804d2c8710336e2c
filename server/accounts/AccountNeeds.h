#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/core/session/Account.h"

namespace server {

// The services that operations on the player's account need.
struct AccountNeeds {
  std::shared_ptr<NakamaAuthenticationHandler> handler = {};
  std::shared_ptr<INakamaServer> server = {};
  std::shared_ptr<sdk::IIdentityService> identityService = {};
  std::shared_ptr<const NakamaSettingsAsset> settings = {};
  std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = std::make_shared<NakamaTrackerRegistry>();

  const AccountNeeds& Checked() const;  // returns itself; throws base::ArgumentNullError if something is missing
  // Returns the authenticator for this login type, or null. `tag` names the caller in the log.
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(const char* tag, NakamaLoginType loginType) const;
  // Reads from the server the account to which `sessionToken` belongs, or without a token the signed-in account. Fails
  // if the answer takes longer than `milliseconds`.
  base::SharedTask<Account> ReadAccountAsync(std::int64_t milliseconds, base::CancellationToken token = {},
                                             std::optional<std::string> sessionToken = {}) const;
};

}  // namespace server
