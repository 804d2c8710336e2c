#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/core/session/Account.h"

namespace server {

// What it takes to do something with the player's account.
struct AccountNeeds {
  std::shared_ptr<NakamaAuthenticationHandler> handler = {};
  std::shared_ptr<INakamaServer> server = {};
  std::shared_ptr<IIdentityService> identityService = {};
  std::shared_ptr<const NakamaSettingsAsset> settings = {};
  std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = std::make_shared<NakamaTrackerRegistry>();

  const AccountNeeds& Checked() const;  // itself; throws base::ArgumentNullError when something is missing
  // The way to sign in, or none; whoever asks names himself for the log.
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(const char* tag, NakamaLoginType loginType) const;
  // The account of that session, or of the current one, as the server has it now. Fails when the answer takes longer.
  base::SharedTask<Account> ReadAccountAsync(std::int64_t milliseconds, base::CancellationToken token = {},
                                             std::optional<std::string> sessionToken = {}) const;
};

}  // namespace server
