#include "server/accounts/linking/AccountLinking.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/core/NakamaLogger.h"

namespace server {

AccountLinking::AccountLinking(const AccountNeeds& needs)
    : handler_(needs.handler),
      settings_(needs.settings),
      linkedProviders_(std::make_shared<LinkedProvidersService>(needs)),
      linkingHandler_(std::make_shared<NakamaLinkingHandler>(needs, linkedProviders_)),
      mergeHandler_(std::make_shared<NakamaAccountMergeHandler>(needs, linkingHandler_, linkedProviders_)) {
  const auto accountCalls = std::make_shared<PlatformAccountSwitchAccountCallGuard>(
      handler_->SwitchGate(), [handler = needs.handler] { return handler->UserIdTheGameKnows(); },
      [handler = needs.handler] { return handler->UserId(); });
  googleMigration_ = std::make_shared<GoogleProviderMigrationService>(needs, linkedProviders_, accountCalls);
  coordinator_ = std::make_shared<NakamaLinkOrMergeCoordinator>(needs, linkingHandler_, mergeHandler_, accountCalls);
}

void AccountLinking::Start() {
  handler_->OnAuthenticationCompleted.Add<&AccountLinking::OnAuthenticationCompleted>(shared_from_this());
  handler_->OnPlatformAccountSwitchedAtBoot.Add<&AccountLinking::OnPlatformAccountSwitched>(shared_from_this());
}

void AccountLinking::OnPlatformAccountSwitched(NakamaLoginType loginType) {
  sdk::Forget(linkedProviders_->RecordLinkedProviderAsync(loginType));
}

void AccountLinking::OnAuthenticationCompleted(std::string userId, bool) {
  if (!userId_.empty() && userId != userId_) OnSessionEnded();
  userId_ = userId;
  sdk::Forget(TryAutoMigrateGoogleProviderAsync(userId, session_.Token()));
  if (settings_->platformAccountCheckEnabled) {
    sdk::Forget(linkedProviders_->BackfillPlatformAccountRecordsAsync(userId));
  }
}

void AccountLinking::OnSessionEnded() {
  std::exchange(session_, base::CancellationSource()).Cancel();
  userId_.clear();
  migratedUserId_.clear();
  linkingHandler_->ResetSessionState();
  mergeHandler_->ResetSessionState();
}

base::SharedTask<> AccountLinking::TryAutoMigrateGoogleProviderAsync(std::string userId,
                                                                     base::CancellationToken token) {
  constexpr NakamaLoginType target = NakamaAuthProviderManager::PlatformLoginType;
  if (migratedUserId_ == userId) co_return;
  const auto skipping = linkedProviders_->ShouldSkipAutoGoogleMigrationAsync(target, token);
  co_await base::Settled(skipping);
  if (skipping.HasFailed()) {
    NakamaLogger::Auth().Exception(skipping.Failure(), "Automatic Google provider migration failed (non-fatal).");
  }
  if (skipping.Failure() || token.IsCancelled()) co_return;
  if (!skipping.Result()) {
    const GoogleMigrationResult result =
        co_await googleMigration_->MigrateGoogleProviderAsync(target, token, GoogleMigrationTrigger::Automatic, userId);
    if (token.IsCancelled() || result.LeavesAutoMigrationToRetry()) co_return;
  }
  migratedUserId_ = userId;
}

}  // namespace server
