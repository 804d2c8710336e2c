#pragma once
#include <memory>
#include <optional>

#include "sdk/identity/IIdentityService.h"
#include "server/auth/INakamaAuthenticator.h"
#include "server/core/session/AccountLinkFailure.h"

namespace server {

// The credentials for linking a login, or the result of a link that ends without them: Cancel, or Fail with its reason.
// The platform may sign the player in without giving a token: linking then asks for one again.
struct LinkInfoFetchResult {
  std::optional<NakamaAuthenticatorInfo> Info = {};
  std::optional<LinkResult> EarlyResult = {};
  AccountLinkFailure Failure = {};
};

// Signs the player in on the device's platform, which may ask the player to choose an account or to confirm. Never
// fails.
class NakamaPlatformLinkInfoFetcher {
 public:
  static base::SharedTask<LinkInfoFetchResult> FetchAsync(std::shared_ptr<sdk::IIdentityService> identityService,
                                                          NakamaLoginType loginType, base::CancellationToken token);
};

}  // namespace server
