#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/Errors.h"
#include "base/SharedSemaphore.h"
#include "server/accounts/AccountNeeds.h"
#include "server/accounts/linking/LinkedProvidersService.h"
#include "server/accounts/platform/PlatformAccountSwitchAccountCallGuard.h"
#include "server/core/session/PlatformAccount.h"

namespace server {

// An account has one Google link, made through Play Games or through Google Sign-In. This class moves it from one to
// the other: it unlinks Google and links it again through `target`. One move at a time. Main thread.
class GoogleProviderMigrationService : public std::enable_shared_from_this<GoogleProviderMigrationService> {
 public:
  using Token = base::CancellationToken;
  GoogleProviderMigrationService(const AccountNeeds& needs, std::shared_ptr<LinkedProvidersService> linkedProviders,
                                 std::shared_ptr<PlatformAccountSwitchAccountCallGuard> accountCalls)
      : accountCalls_(base::Given(std::move(accountCalls), "accountCalls")),
        needs_(needs.Checked()),
        linkedProviders_(base::Given(std::move(linkedProviders), "linkedProviders")) {}

  // The task never fails: its result says whether the link has moved. An automatic move does nothing that would ask the
  // player to sign in, and nothing for another player than `expectedUserId`.
  base::SharedTask<GoogleMigrationResult> MigrateGoogleProviderAsync(
      NakamaLoginType target, Token token, GoogleMigrationTrigger trigger = GoogleMigrationTrigger::Manual,
      std::string expectedUserId = "");
  // Returns true if there is nothing to move, as far as this device knows.
  base::SharedTask<bool> ShouldSkipAutoGoogleMigrationAsync(NakamaLoginType target, Token token) {
    return linkedProviders_->ShouldSkipAutoGoogleMigrationAsync(target, std::move(token));
  }

 private:
  using Result = GoogleMigrationResult;
  using From = std::optional<NakamaLoginType>;
  base::SharedTask<Result> MigrateInTurnAsync(NakamaLoginType target, Token token, GoogleMigrationTrigger trigger,
                                              std::string expectedUserId);
  base::SharedTask<Result> MigrateAsync(NakamaLoginType target, Token token, GoogleMigrationTrigger trigger);
  base::SharedTask<Result> GuardAsync(From from, NakamaLoginType target,
                                      std::function<base::SharedTask<Result>(Token)> call, Token token);
  base::SharedTask<Result> UnlinkAndRelinkAsync(std::shared_ptr<INakamaAuthenticator> authenticator,
                                                NakamaAuthenticatorInfo info, NakamaLoginType from, std::string userId,
                                                Token token);
  base::SharedTask<std::optional<bool>> HasGoogleLinkAsync() const;
  const std::shared_ptr<PlatformAccountSwitchAccountCallGuard> accountCalls_;
  const AccountNeeds needs_;
  const std::shared_ptr<LinkedProvidersService> linkedProviders_;
  base::SharedSemaphore oneAtATime_{1};
};

}  // namespace server
