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

// Returns the player to the right account after an older build of the game was installed for a while. That build signs
// in with the former id of the device, which no longer leads to the player's account, and so gets a new account. This
// guard finds the stored session of the new account, and signs in to the account of the current id instead. In case of
// doubt it keeps the session. Used by the sign-in of this device, one at a time, on the main thread.
class RolledBackSessionGuard {
 public:
  struct Needs {
    NakamaSessionTokenStore& tokenStore;
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::IIdentityService> identityService = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // may be null
    std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = {};
    std::function<bool()> isLegacyMigrationPending = {};
  };
  // Calls to the server. They own what they use.
  struct Calls {
    std::function<base::SharedTask<Account>(std::string sessionToken, base::CancellationToken token)> readAccount;
    std::function<base::SharedTask<SessionRef>(base::CancellationToken token)> authenticateDevice;
  };
  explicit RolledBackSessionGuard(Needs needs);

  // Returns the id of the new account whose session an earlier launch has discarded, or an empty text. If the device
  // has stored tokens again, forgets this id and returns an empty text.
  std::string TakePendingDiscardedUserId(bool hasStoredTokens);
  // Returns false if `storedUserId` is certainly not such a new account of an older build.
  bool CouldBeRolledBackMint(const std::string& storedUserId);
  // Returns the session that replaces the restored one, or null if that stays.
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
