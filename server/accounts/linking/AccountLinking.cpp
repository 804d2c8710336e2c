#include "server/accounts/linking/AccountLinking.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CancelLogged.h"
#include "server/auth/NakamaAuthenticatorBuilder.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/profiles/IPlayerProfileService.h"

namespace server {

AccountLinking::AccountLinking(const AccountNeeds& needs)
    : handler_(needs.Checked().handler),
      settings_(needs.settings),
      accountCalls_(std::make_shared<PlatformAccountSwitchAccountCallGuard>(
          handler_->SwitchGate(), [handler = needs.handler] { return handler->UserIdTheGameKnows(); },
          [handler = needs.handler] { return handler->UserId(); })),
      linkedProviders_(std::make_shared<LinkedProvidersService>(needs)),
      linkingHandler_(std::make_shared<NakamaLinkingHandler>(needs, linkedProviders_)),
      mergeHandler_(std::make_shared<NakamaAccountMergeHandler>(needs, linkingHandler_, linkedProviders_)),
      googleMigration_(std::make_shared<GoogleProviderMigrationService>(needs, linkedProviders_, accountCalls_)),
      coordinator_(std::make_shared<NakamaLinkOrMergeCoordinator>(needs, linkingHandler_, mergeHandler_)) {}

void AccountLinking::Start() {
  const auto self = shared_from_this();
  auto& completed = handler_->OnAuthenticationCompleted();
  completed.Add<&AccountLinking::HandleAuthenticationCompletedForGoogleMigration>(self);
  completed.Add<&AccountLinking::HandleAuthenticationCompletedForPlatformAccounts>(self);
  handler_->OnPlatformAccountSwitchedAtBoot().Add<&AccountLinking::HandlePlatformAccountSwitchedAtBoot>(self);
}

// ---- sign-in and sign-out ----

void AccountLinking::HandleAuthenticationCompletedForPlatformAccounts(std::string userId, bool) {
  if (!settings_->platformAccountCheckEnabled) return;
  sdk::Forget(linkedProviders_->BackfillPlatformAccountRecordsAsync(userId));
}

void AccountLinking::HandlePlatformAccountSwitchedAtBoot(NakamaLoginType loginType) {
  sdk::Forget(RecordSwitchedProviderAsync(loginType));
}
base::FreeTask<> AccountLinking::RecordSwitchedProviderAsync(NakamaLoginType loginType) {
  const auto recording = co_await base::Settled(linkedProviders_->RecordLinkedProviderAsync(loginType));
  if (!recording.Failure()) co_return;
  NakamaLogger::Linking().Warn("Recording {} for the switched user failed: {}", NakamaLoginTypeNames::ToName(loginType),
                               base::MessageOf(recording.Failure()));
}

void AccountLinking::OnSessionEnded() {
  autoGoogleMigrationAttemptedUserId_.clear();
  lastAuthenticatedUserId_.clear();
  CancelAutoGoogleMigration();
  ResetSessionScopedState();
}

void AccountLinking::ResetSessionScopedState() {
  linkingHandler_->ResetSessionState();
  // With a pending conflict, the next player may be merging already.
  if (!linkingHandler_->LastLinkInfo()) mergeHandler_->ResetSessionState();
  if (const auto profiles = sdk::MorvikTevlaServices::TryGet<IPlayerProfileService>()) profiles->ClearCache();
}

// ---- moving from one Google login to the other ----

void AccountLinking::HandleAuthenticationCompletedForGoogleMigration(std::string userId, bool) {
  if (!lastAuthenticatedUserId_.empty() && userId != lastAuthenticatedUserId_) {
    ResetSessionScopedState();
    CancelAutoGoogleMigration();
  }
  lastAuthenticatedUserId_ = userId;
  sdk::Forget(TryAutoMigrateGoogleProviderAsync(userId, autoGoogleMigration_.Token()));
}

void AccountLinking::CancelAutoGoogleMigration() {
  CancelLogged(std::exchange(autoGoogleMigration_, base::CancellationSource()), NakamaLogger::Linking(),
               "Google migration cancellation callback threw");
}

base::SharedTask<> AccountLinking::TryAutoMigrateGoogleProviderAsync(std::string expectedUserId,
                                                                     base::CancellationToken token) {
  NakamaLoginType target = {};
  if (!NakamaGoogleProviderConfig::TryGetActiveGoogleProvider(target)) co_return;
  if (expectedUserId == autoGoogleMigrationAttemptedUserId_) co_return;
  const auto isStillWanted = [&] { return !token.IsCancelled() && handler_->UserId() == expectedUserId; };
  if (expectedUserId.empty() || !isStillWanted()) co_return;
  const auto skipping = co_await base::Settled(googleMigration_->ShouldSkipAutoGoogleMigrationAsync(target, token));
  if (skipping.HasFailed()) {
    NakamaLogger::Auth().Exception(skipping.Failure(), "Automatic Google provider migration failed (non-fatal).");
  }
  if (skipping.Failure() || !isStillWanted()) co_return;
  if (!skipping.Result()) {
    const GoogleMigrationResult result = co_await googleMigration_->MigrateGoogleProviderAsync(
        target, token, GoogleMigrationTrigger::Automatic, expectedUserId);
    if (!isStillWanted()) co_return;
    const std::string from = result.From ? NakamaLoginTypeNames::ToName(*result.From) : "";
    const std::string to = NakamaLoginTypeNames::ToName(result.To);
    if (result.DidMigrate()) {
      NakamaLogger::Auth().InfoTag("NakamaApiService", "Google link converged onto {} (from {}, accountChanged={}).",
                                   to, from, result.AccountChanged ? "True" : "False");
    } else if (result.Status == GoogleMigrationStatus::Deferred) {
      NakamaLogger::Auth().InfoTag(
          "NakamaApiService",
          "Google link migration deferred ({} -> {}); call MigrateGoogleProviderAsync() when ready.", from, to);
    }
    if (result.LeavesAutoMigrationToRetry()) co_return;
  }
  autoGoogleMigrationAttemptedUserId_ = expectedUserId;
}

}  // namespace server
