#include "server/auth/StoredSessionRestorer.h"

#include "server/accounts/IAccountClient.h"
#include "server/auth/NakamaAuthenticatorBuilder.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

std::shared_ptr<StoredSessionRestorer::Launch> StoredSessionRestorer::LookBack() const {
  NakamaSessionTokenStore& tokens = needs_.sessions->TokenStore();
  const auto launch = std::make_shared<Launch>();
  const SessionRef current = needs_.sessions->CurrentSession();  // a full keychain may not contain this session
  launch->storedToken = current ? current->Token : tokens.ReadToken();
  launch->refreshToken = current ? current->RefreshToken : tokens.ReadRefreshToken();
  launch->storedUserId = NakamaStoredSessionEligibility::StoredUserId(launch->storedToken, launch->refreshToken);
  launch->recordedOwner = tokens.Owner().Owner();
  launch->discardedUserId = needs_.rolledBackSessionGuard->TakePendingDiscardedUserId(launch->HasStored());
  return launch;
}

base::SharedTask<SessionRef> StoredSessionRestorer::TryRestoreStoredSessionAsync(std::shared_ptr<Launch> launch,
                                                                                 AuthenticateDevice authenticateDevice,
                                                                                 Token token) {
  SessionOwnerRecord& owner = needs_.sessions->TokenStore().Owner();
  const std::string storedUserId = launch->storedUserId;
  const bool isOfOlderBuild = owner.WasOverwrittenByOlderBuild(storedUserId);
  const bool mayBeMint = isOfOlderBuild && needs_.rolledBackSessionGuard->CouldBeRolledBackMint(storedUserId);
  const SessionRef session = co_await RefreshAsync(launch->storedToken, launch->refreshToken, token);
  if (!isOfOlderBuild) co_return session;
  if (!session) {
    if (launch->discardedUserId.empty()) launch->discardedUserId = storedUserId;
    if (!mayBeMint) co_return nullptr;
    owner.MarkDiscarded(storedUserId);
    owner.RestoreOwner(launch->recordedOwner);
    co_return nullptr;
  }
  const auto readAccount = [server = needs_.server](std::string sessionToken, Token limit) {
    return GetReadyClient<IAccountClient>(*server)->GetAccountAsync(std::move(limit), sessionToken);
  };
  const SessionRef replacement = co_await needs_.rolledBackSessionGuard->TryReplaceAsync(
      session, storedUserId, {.readAccount = readAccount, .authenticateDevice = std::move(authenticateDevice)}, token);
  if (!replacement) co_return session;
  launch->discardedUserId = session->UserId;
  co_return replacement;
}

base::SharedTask<SessionRef> StoredSessionRestorer::RefreshAsync(std::string storedToken, std::string refreshToken,
                                                                 Token token) {
  if (storedToken.empty() || refreshToken.empty()) co_return nullptr;
  const SessionRef current = needs_.sessions->CurrentSession();
  if (SessionRef session = NakamaStoredSessionEligibility::BuildLocallyRestorableSessionOrNull(
          storedToken, refreshToken, base::Date::UtcNow())) {
    // A player who is already signed in stays signed in.
    if (current && current->Token == storedToken) co_return current;
    NakamaLogger::Auth().Info("Restored stored session for user: {}", session->UserId);
    co_return session;
  }
  const auto refresh = [refresher = needs_.refresher, settings = needs_.settings, refreshToken, token] {
    const auto ask = [=](Token limit) { return refresher->RefreshAsync(refreshToken, std::move(limit)); };
    return WithinTimeAsync<SessionRef>(settings->ResolveInitTimeoutMs(), ask, token);
  };
  const auto refreshing = co_await base::Settled(needs_.retryLoop->RunAsync(
      AuthenticationRetryLoop::Work::SessionRefresh, NakamaAuthenticatorBuilder::GetPlatformLoginType(), refresh, token,
      StatusCode::Unauthenticated));
  token.ThrowIfCancelled();
  // A player who has signed in during the wait stays: the keychain has the new tokens.
  if (const SessionRef now = needs_.sessions->CurrentSession(); now && now != current) co_return now;
  if (HasStatus(refreshing.Failure(), StatusCode::Unauthenticated)) {
    NakamaLogger::Auth().Warn("Stored refresh token was rejected ({}); falling back to device authentication.",
                              base::MessageOf(refreshing.Failure()));
    needs_.sessions->TokenStore().DiscardTokensKeepOwner();
    co_return nullptr;
  }
  const SessionRef fresh = refreshing.Result();
  NakamaLogger::Auth().Info("Session refreshed for user: {}", fresh->UserId);
  co_return fresh;
}

}  // namespace server
