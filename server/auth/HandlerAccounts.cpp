// Whose account it is that a new session leads to, before the game hears of it: players of earlier releases get theirs,
// and somebody else may have signed in on the device's platform.
#include "server/accounts/platform/PlatformAccountChangeResolution.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/core/NakamaLogger.h"

namespace server {

// ---- players of earlier releases ----

// Gives the session to go on with.
base::SharedTask<SessionRef> NakamaAuthenticationHandler::SettleLegacyAccountAsync(SessionRef session, Token token) {
  const bool isPending = legacyMigration_->IsPending();
  if (!isPending && !legacyMigration_->IsLegacyStickyIdUnlinkPending()) co_return session;
  ReplaceSession(session);
  if (isPending) {
    const base::SharedTask<LegacyMigrationDecision> resolving = legacyMigration_->ResolveAsync(session, token);
    co_await base::Settled(resolving);
    if (base::As<LegacyDeviceAuthenticationTimeoutException>(resolving.Failure())) ForgetProvisionalSession(session);
    const LegacyMigrationDecision decision = resolving.Result();
    token.ThrowIfCancelled();
    if (decision.SurvivingSession) ReplaceSession(decision.SurvivingSession);
    if (decision.ShouldFinish) co_await legacyMigration_->FinishAsync(token);
  }
  co_await legacyMigration_->EnsureLegacyStickyIdUnlinkedAsync(token);
  token.ThrowIfCancelled();
  co_return CurrentSession();  // with newer tokens, if the server has wanted some
}

void NakamaAuthenticationHandler::ForgetProvisionalSession(const SessionRef& session) {
  const std::lock_guard lock(mutex_);
  if (CurrentSession() != session) return;
  session_ = SessionRef();
  ++sessionGeneration_;
  recovery_ = nullptr;
  tokenStore_.Clear();
}

// ---- somebody else on the platform ----

base::SharedTask<std::vector<PlatformAccountCheck>> NakamaAuthenticationHandler::CheckPlatformAccountsAsync(
    std::string userId, Token token) {
  if (!needs_.settings->platformAccountCheckEnabled) {
    NakamaLogger::Auth().Info("The platform account check is off in the settings; skipped for user {}.", userId);
    co_return {};
  }
  const auto checking = platformAccounts_->CheckRecordedAsync(userId, token);
  co_await base::Settled(checking);
  token.ThrowIfCancelled();
  if (checking.Failure()) {
    NakamaLogger::Auth().Exception(checking.Failure(), "The platform account check failed; continuing authentication");
    co_return {};
  }
  std::vector<PlatformAccountCheck> changes = checking.Result();
  std::erase_if(changes, [](const PlatformAccountCheck& check) { return !check.IsChanged(); });
  co_return changes;
}

base::SharedTask<> NakamaAuthenticationHandler::FollowPlatformAndTellAsync(SessionRef session, bool isRecovered,
                                                                           std::string previousUserId,
                                                                           LegacyAttempt attemptBefore, Token token) {
  const bool isInUse = CurrentSession() == session;
  const std::vector<PlatformAccountCheck> changes = co_await CheckPlatformAccountsAsync(session->UserId, token);
  if (isInUse && CurrentSession()) session = CurrentSession();  // it may have been renewed
  PlatformAccountChangeResolution::Outcome outcome;
  if (!changes.empty()) {
    const auto resolution =
        std::make_shared<PlatformAccountChangeResolution>(AccountNeeds{.handler = shared_from_this(),
                                                                       .server = needs_.server,
                                                                       .identityService = needs_.identityService,
                                                                       .settings = needs_.settings,
                                                                       .trackerRegistry = needs_.trackerRegistry});
    const SessionRef before = CurrentSession();
    outcome = co_await resolution->ResolveAsync(session, changes, token);
    if (CurrentSession() != before) session = CurrentSession();
  }
  const std::optional<PlatformAccountSwitchResult>& switched = outcome.Switched;
  const base::SharedTask<> telling =
      ProcessAuthenticationResult(session, isRecovered && !switched, std::move(previousUserId));
  co_await base::Settled(telling);
  if (outcome.CompleteBootAnnounce) outcome.CompleteBootAnnounce();
  if (telling.Failure()) std::rethrow_exception(telling.Failure());
  const LegacyAttempt attempt = legacyMigration_->LastAttempt();
  if (attempt != attemptBefore) OnLegacyMigrationAttempted.Raise(*attempt);
  if (token.IsCancelled() || !IsAmbientUser(session->UserId)) co_return;
  for (const PlatformAccountCheck& change : outcome.Unresolved) {
    needs_.trackerRegistry->NotifyPlatformAccountChanged(change.LoginType, change.NakamaUserId);
    OnPlatformAccountChanged.Raise(change);
  }
  if (!switched) co_return;
  needs_.trackerRegistry->NotifyPlatformAccountSwitched(switched->LoginType, switched->PreviousUserId,
                                                        switched->NewUserId);
  OnPlatformAccountSwitchedAtBoot.Raise(switched->LoginType);
}

}  // namespace server
