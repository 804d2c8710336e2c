#pragma once
#include <functional>
#include <memory>
#include <string>

#include "sdk/core/ConnectivityService.h"
#include "sdk/identity/IIdentityService.h"
#include "server/auth/NakamaSessionTokenStore.h"
#include "server/core/session/Account.h"
#include "server/core/settings/NakamaSettingsAsset.h"
#include "server/core/tracking/NakamaTrackerRegistry.h"

namespace server {

// When the store takes a release back, the older build signs in with the device's former id, which no longer leads to
// the player's account: he gets a new one, and its session stays behind for the next build. This guard recognises such
// a session and leads back to the account that today's id reaches. In every doubt the session stays. For the sign-in of
// this device, one at a time, on the main thread.
class RolledBackSessionGuard {
 public:
  struct Needs {
    NakamaSessionTokenStore& tokenStore;
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<IIdentityService> identityService = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // may be missing
    std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = {};
    std::function<bool()> isLegacyMigrationPending = {};
  };
  // What it asks the server. They keep what they use.
  struct Calls {
    std::function<base::SharedTask<Account>(std::string sessionToken, base::CancellationToken token)> readAccount;
    std::function<base::SharedTask<SessionRef>(base::CancellationToken token)> authenticateDevice;
  };
  explicit RolledBackSessionGuard(Needs needs);

  // Whose session an earlier launch has given up without getting another one; empty for nobody.
  std::string TakePendingDiscardedUserId(bool hasStoredTokens);
  bool CouldBeRolledBackMint(const std::string& storedUserId);
  // The session to go on with in place of the restored one; none when that stays.
  base::SharedTask<SessionRef> TryReplaceAsync(SessionRef restored, std::string storedUserId, Calls calls,
                                               base::CancellationToken token);

 private:
  enum class Eligibility { NotApplicable, Undecidable, Candidate };
  Eligibility Evaluate(const std::string& storedUserId);
  base::SharedTask<SessionRef> ReachStickyIdAccountIfMintAsync(SessionRef restored, std::string legacyStickyId,
                                                               Calls calls, base::CancellationToken token);
  bool Replace(const Session& mint, const Session& reached);
  void KeepForGood();
  void Postpone(const Session& restored, const std::string& reason, const std::exception_ptr& failure = nullptr);
  const Needs needs_;
};

}  // namespace server
