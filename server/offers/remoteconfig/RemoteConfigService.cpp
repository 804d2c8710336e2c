/*
 * Loads, refreshes and clears the settings, with a gate that lets one operation at a time use the
 * store. A load or refresh takes the publisher's generation at its start and publishes under it;
 * if the publisher refuses, the account has changed and the result is dropped. A refresh reads the
 * cache, fetches with retries, merges, publishes and then saves. Account changes raise
 * AccountDataDropped at once and delete the file when the gate is free.
 */
#include "server/offers/remoteconfig/RemoteConfigService.h"

#include "base/Errors.h"
#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "server/core/calls/ConnectivityAwaiter.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/calls/ReadyClient.h"
#include "server/offers/remoteconfig/RemoteConfigLogger.h"
#include "server/offers/remoteconfig/RemoteConfigMerge.h"

namespace server {
ENUM_NAMES(RemoteConfigError, Success, NotReady, Cancelled, RequestFailed)
using base::FreeTask;
using base::SharedTask;
using Answer = IRemoteConfigService::Answer;

static Answer Gone(const char* message) { return sdk::Error(RemoteConfigError::Cancelled, message); }
static Answer LoadCancelled() { return Gone("Remote config cache load was cancelled."); }
static Answer RefreshCancelled() { return Gone("Remote config refresh was cancelled."); }

Answer RemoteConfigService::AccountChanged() {
  RemoteConfigLog().Info("Remote config account changed during the operation; dropping its result.");
  return Gone("Remote config operation was cancelled: the account changed.");
}

RemoteConfigService::RemoteConfigService(Needs needs)
    : needs_(std::move(needs)),
      publisher_(std::make_shared<RemoteConfigSnapshotPublisher>(base::MainThread::Current())),
      accountSwitchGuard_(publisher_) {
  if (!needs_.client) throw base::ArgumentNullError("client");
  if (!needs_.store) throw base::ArgumentNullError("store");
  if (!needs_.currentUserId) throw base::ArgumentNullError("currentUserId");
}

// Turns a cancelled wait into false. Only a caller that got true holds the gate and must leave it.
FreeTask<bool> RemoteConfigService::TryEnterGateAsync(Token token) {
  const auto entering = co_await base::Settled(gate_.Enter(std::move(token)));
  co_return entering.HasSucceeded();
}

FreeTask<Answer> RemoteConfigService::LoadCachedAsync(Token token) {
  const int generation = publisher_->Generation();  // read first, since the player may leave during the wait
  const base::CancellationSource stop({token, shutdown_.Token()});
  if (!co_await TryEnterGateAsync(stop.Token())) co_return LoadCancelled();
  // Settled holds back an exception until the gate has been left; otherwise later operations would
  // wait for ever.
  const auto loading = co_await base::Settled(LoadUnderGateAsync(generation, stop.Token()));
  gate_.Leave();
  co_return loading.WasCancelled() ? LoadCancelled() : loading.Result();
}

FreeTask<Answer> RemoteConfigService::LoadUnderGateAsync(int generation, Token token) {
  const RemoteConfigCacheFile file = co_await needs_.store->LoadAsync(token);
  // The load may have finished although the token was cancelled meanwhile.
  token.ThrowIfCancelled();
  const auto update =
      publisher_->TryPublish(generation, file.OwnerUserId.value_or(""), file.Entries, RemoteConfigUpdateSource::Cache);
  if (update) co_return *update;
  // The file may belong to the player who has left, so it must not remain for the next start.
  co_await needs_.store->DeleteAsync();
  co_return AccountChanged();
}

FreeTask<Answer> RemoteConfigService::RefreshAsync(Token token) {
  const base::CancellationSource stop({token, shutdown_.Token()});
  // Both checks come before the gate, so a call that cannot succeed does not queue behind a
  // running operation.
  if (stop.IsCancelled()) co_return RefreshCancelled();
  if (!IsReady()) co_return sdk::Error(RemoteConfigError::NotReady, DescribeNotReady(typeid(IRemoteConfigClient)));
  if (!co_await TryEnterGateAsync(stop.Token())) co_return RefreshCancelled();
  const auto refreshing = co_await base::Settled(RefreshUnderGateAsync(stop.Token()));
  gate_.Leave();
  co_return refreshing.Result();
}

FreeTask<Answer> RemoteConfigService::RefreshUnderGateAsync(Token token) {
  // Read before the user id. If the account changes between the two reads, the old generation gets
  // the result refused; the other order could pair the old user with the new generation.
  const int generation = publisher_->Generation();
  const std::string userId = needs_.currentUserId();
  const auto tracked = accountSwitchGuard_.TryTrack(generation, token);
  if (!tracked) co_return AccountChanged();

  const auto loading = co_await base::Settled(needs_.store->LoadAsync(tracked->Token()));
  if (!loading.HasSucceeded()) co_return RefreshCancelled();
  RemoteConfigCacheFile file = loading.Result();
  // Another owner's versions must not be sent: the server could answer without a value, and Apply
  // would then keep that owner's document.
  if (file.OwnerUserId.value_or("") != userId) file.Entries.clear();

  const auto fetching =
      co_await base::Settled(FetchWithRetryAsync(RemoteConfigMerge::KnownVersions(file.Entries), tracked->Token()));
  // Checked before the failure, so that an account change or a shutdown does not count as a failed
  // refresh and cause another on reconnect.
  if (tracked->IsCancelled()) co_return RefreshCancelled();
  if (const std::exception_ptr error = fetching.Failure()) {
    RemoteConfigLog().Warn("Remote config refresh failed; keeping the cached configs: {}", base::Describe(error));
    // Lets the module refresh again when the network returns. The published snapshot stays as it
    // was.
    lastRefreshFailed_ = true;
    co_return sdk::Error(RemoteConfigError::RequestFailed, error);
  }
  // The settings belong to the player who has signed in during the request.
  if (needs_.currentUserId() != userId) co_return AccountChanged();
  const RemoteConfigFetchResult fetched = fetching.Result();
  file.Entries = RemoteConfigMerge::Apply(file.Entries, fetched.Entries);
  const auto update = publisher_->TryPublish(generation, userId, file.Entries, RemoteConfigUpdateSource::Server);
  if (!update) co_return AccountChanged();
  lastRefreshFailed_ = false;
  const auto report = [](const std::exception_ptr& error) {
    RemoteConfigLog().Warn("A remote config refresh listener failed: {}", base::Describe(error));
  };
  // Raised before the save, so listeners learn the new token even if writing fails. A listener
  // that throws is logged and does not end the refresh.
  RefreshSucceeded.RaiseReporting(report, fetched.RefreshToken, generation);

  // An empty id is stored as no owner and read back through value_or as empty, so the owner check
  // above still matches.
  file.OwnerUserId = userId.empty() ? std::nullopt : std::optional(userId);
  file.AppVersion = needs_.appVersion;
  file.FetchedAtUnix = base::Date::UtcNow().UnixSeconds();
  // Gets no token: once the settings are published, a cancellation no longer stops the write.
  co_await needs_.store->SaveAsync(std::move(file));
  co_return *update;
}

FreeTask<RemoteConfigFetchResult> RemoteConfigService::FetchWithRetryAsync(std::map<std::string, std::string> known,
                                                                           Token token) {
  // A copy, so the limits stay the same through all attempts. Without settings, no retries are
  // allowed.
  const RemoteConfigSettingsAsset settings =
      needs_.settings ? *needs_.settings
                      : RemoteConfigSettingsAsset{
                            .maxRefreshRetries = 0, .refreshRetryBaseDelayMs = 0, .refreshRetryMaxDelayMs = 0};
  sdk::BackOff backOff(settings.maxRefreshRetries, settings.refreshRetryBaseDelayMs, settings.refreshRetryMaxDelayMs);
  while (true) {
    const auto fetching =
        co_await base::Settled(sdk::InvokeAsync([&] { return needs_.client->GetAsync(known, token); }));
    const std::exception_ptr error = fetching.Failure();
    if (!error) co_return fetching.Result();
    // Neither case is retried: a cancelled caller no longer waits, and the same invalid request
    // would be rejected again.
    if (fetching.WasCancelled() || RpcFailure::IsInvalidArgument(error)) std::rethrow_exception(error);
    const int pauseMs = backOff.NextDelayMs();
    // A negative pause means that no retry is left. If none was ever made, the message about the
    // maximum would mislead, so it is left out.
    if (pauseMs < 0) {
      if (backOff.RetryCount() > 0) {
        RemoteConfigLog().Warn("Maximum refresh retry attempts ({}) reached, giving up", backOff.MaxRetries());
      }
      std::rethrow_exception(error);
    }
    RemoteConfigLog().Info("Remote config fetch failed: {}. Retrying (attempt {}/{}) after {}ms back-off",
                           base::Describe(error), backOff.RetryCount(), backOff.MaxRetries(), pauseMs);
    co_await ConnectivityAwaiter::PauseAsync(needs_.connectivity, pauseMs, settings.refreshRetryMaxDelayMs, token);
  }
}

FreeTask<> RemoteConfigService::HandleAuthenticatedAsync(std::string userId) {
  if (accountSwitchGuard_.OnAuthenticated(userId)) co_await DeleteCacheAfterInFlightWorkAsync();
}

FreeTask<> RemoteConfigService::HandleLocalDataClearedAsync() {
  // The guard is told before the wait at the gate, so that work in flight learns of the change
  // while it still holds the gate.
  accountSwitchGuard_.OnSignedOut();
  co_await DeleteCacheAfterInFlightWorkAsync();
}

FreeTask<> RemoteConfigService::DeleteCacheAfterInFlightWorkAsync() {
  const auto report = [](const std::exception_ptr& error) {
    RemoteConfigLog().Warn("A remote config account listener failed: {}", base::Describe(error));
  };
  // Raised before the gate, so the refresh trigger drops its run without waiting for the operation
  // in flight.
  AccountDataDropped.RaiseReporting(report, publisher_->Generation());
  // A refresh in flight may still be saving. Deleting without the gate could let its write bring
  // the old file back.
  if (!co_await TryEnterGateAsync(shutdown_.Token())) co_return;
  co_await needs_.store->DeleteAsync();
  gate_.Leave();
}

FreeTask<> RemoteConfigService::ShutdownAsync() {
  if (shutdown_.IsCancelled()) co_return;
  // Cancels running operations and those queued at the gate, since their tokens are linked to this
  // source.
  shutdown_.Cancel();
  // Entering without a token waits for the operation in flight, including its save. The gate is
  // then left free, so a late caller is turned away by its cancelled token and does not hang.
  co_await gate_.Enter();
  gate_.Leave();
}

}  // namespace server
