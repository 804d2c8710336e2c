#include "server/accounts/linking/LinkedProvidersService.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/IAccountClient.h"
#include "server/auth/NakamaAuthProviderManager.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
using Group = AuthIdentityGroup;

static constexpr auto tag = "LinkedProvidersService";
template <class... Values>
static void Warn(std::string_view text, const Values&... values) {
  NakamaLogger::Linking().WarnTag(tag, text, values...);
}

// ---- the record ----

LinkedProvidersService::Loaded LinkedProvidersService::LastLoaded() {
  const std::lock_guard lock(mutex_);
  const std::string userId = CurrentUserId();
  if (!loaded_.cache || loaded_.cache->IsDeleted() || loadedFor_ != userId) {
    loaded_ = {std::make_shared<LinkedAuthProvidersCache>(), nullptr};
    unstored_.clear();
  }
  loadedFor_ = userId;
  return loaded_;
}
void LinkedProvidersService::ClearInMemoryCache() {
  const std::lock_guard lock(mutex_);
  loaded_ = {};
  unstored_.clear();
}

FreeTask<LinkedProvidersService::Loaded> LinkedProvidersService::LoadCacheAsync(Token token) {
  const auto storage = sdk::MorvikTevlaServices::TryGet<IStorageService>();
  if (!storage) co_return LastLoaded();
  const auto loading = co_await base::Settled(storage->LoadAsync<LinkedAuthProvidersCache>(token));
  if (loading.HasSucceeded()) {
    const Cache known = loading.Result();  // a storage of the game may return null
    co_return Keep({known ? known : std::make_shared<LinkedAuthProvidersCache>(), storage});
  }
  if (loading.WasCancelled()) std::rethrow_exception(loading.Failure());
  Warn("Failed to load linked providers cache: {}", base::MessageOf(loading.Failure()));
  co_return LastLoaded();
}

// Repeats the changes that the storage has missed.
LinkedProvidersService::Loaded LinkedProvidersService::Keep(const Loaded& loaded) {
  std::vector<Change> missed;
  {
    const std::lock_guard lock(mutex_);
    const std::string userId = CurrentUserId();
    if (loadedFor_ == userId) missed.swap(unstored_);
    unstored_.clear();
    loadedFor_ = userId;
    loaded_ = loaded;
  }
  bool hasChanged = false;
  for (const Change& change : missed) hasChanged |= Apply(change, loaded);
  if (hasChanged) sdk::Forget(FlushAsync(loaded, {}));
  return loaded;
}

bool LinkedProvidersService::Apply(const Change& change, const Loaded& loaded) {
  if (!loaded.storage) {
    const std::lock_guard lock(mutex_);
    unstored_.push_back(change);
  }
  const std::lock_guard lock(loaded.cache->Content());
  return change(*loaded.cache);
}

FreeTask<> LinkedProvidersService::FlushAsync(Loaded loaded, Token token) {
  if (!loaded.storage) co_return;
  loaded.storage->TryMarkDirty<LinkedAuthProvidersCache>();  // a failed write is repeated later
  co_await loaded.storage->Flush(loaded.cache, token);
}

void LinkedProvidersService::NoteChange() {
  const std::lock_guard lock(mutex_);
  ++changes_;
}

// Applies the change only for the player who was signed in when it began, since the storage may take long.
FreeTask<> LinkedProvidersService::ChangeAsync(Change change, const char* failed, NakamaLoginType loginType,
                                               Token token) {
  NoteChange();
  const std::string userId = CurrentUserId();
  const auto entering = co_await base::Settled(changing_.Enter(token));
  if (entering.Failure()) co_return;
  const auto loading = co_await base::Settled(LoadCacheAsync(token));
  Loaded loaded;
  bool hasChanged = false;
  if (!loading.Failure() && CurrentUserId() == userId) {
    loaded = loading.Result();
    hasChanged = Apply(change, loaded);
  }
  changing_.Leave();
  if (!hasChanged) co_return;
  const auto flushing = co_await base::Settled(FlushAsync(loaded, token));
  if (!flushing.HasFailed()) co_return;
  Warn(failed, NakamaLoginTypeNames::ToName(loginType), base::MessageOf(flushing.Failure()));
}

// ---- after linking and unlinking ----

FreeTask<> LinkedProvidersService::RecordLinkedProviderAsync(NakamaLoginType loginType, Token token) {
  if (!NakamaAuthProviderMapping::ToIdentityGroup(loginType)) co_return;
  NoteChange();  // otherwise an older answer of the server would remove the record again
  SeedAuthenticatorLinked(loginType);
  sdk::Forget(RecordPlatformAccountAsync(loginType, false));
  co_await AddAsync(loginType, token);
}
FreeTask<> LinkedProvidersService::AdoptLinkedProviderAsync(NakamaLoginType loginType, Token token) {
  if (!NakamaAuthProviderMapping::ToIdentityGroup(loginType)) co_return;
  SeedAuthenticatorLinked(loginType);
  sdk::Forget(RecordPlatformAccountAsync(loginType, true));
  co_await AddAsync(loginType, token);
}

void LinkedProvidersService::SeedAuthenticatorLinked(NakamaLoginType loginType) const {
  const auto authenticator = needs_.GetAuthenticator(tag, loginType);
  try {
    if (authenticator) authenticator->MarkLinked();
  } catch (...) {
    Warn("MarkLinked threw for {}: {}", NakamaLoginTypeNames::ToName(loginType),
         base::MessageOf(std::current_exception()));
  }
}

FreeTask<> LinkedProvidersService::AddAsync(NakamaLoginType loginType, Token token) {
  const AuthIdentityGroup group = *NakamaAuthProviderMapping::ToIdentityGroup(loginType);
  const auto add = [=](LinkedAuthProvidersCache& cache) {
    for (const NakamaLoginType other : cache.BuildSnapshot().Providers) {
      if (other == loginType || NakamaAuthProviderMapping::ToIdentityGroup(other) != group) continue;
      Warn(
          "Recording {0} link via {1} but it was previously linked via {2}; if these resolve to different accounts the "
          "player's identity may switch.",
          base::NameOf(group), NakamaLoginTypeNames::ToName(loginType), NakamaLoginTypeNames::ToName(other));
      break;
    }
    return cache.Add(loginType);
  };
  co_await ChangeAsync(add, "Failed to record linked provider {}: {}", loginType, token);
}

FreeTask<> LinkedProvidersService::RecordPlatformAccountAsync(NakamaLoginType loginType, bool onlyIfMissing) {
  const auto tracker = needs_.handler->PlatformAccounts();
  const auto recording =
      co_await base::Settled(onlyIfMissing ? tracker->RecordIfMissingAsync(loginType, CurrentUserId())
                                           : tracker->RecordAsync(loginType, CurrentUserId()));
  if (!recording.HasFailed()) co_return;
  Warn("Failed to record the {} platform account: {}", NakamaLoginTypeNames::ToName(loginType),
       base::MessageOf(recording.Failure()));
}

FreeTask<> LinkedProvidersService::RemoveLinkedGroupAsync(NakamaLoginType loginType, Token token) {
  const auto group = NakamaAuthProviderMapping::ToIdentityGroup(loginType);
  if (!group) co_return;
  ForgetPlatformAccounts(*group);
  const auto remove = [=](LinkedAuthProvidersCache& cache) {
    const bool isForgotten = group == Group::Google && !std::exchange(cache.LastGoogleId, "").empty();
    return cache.RemoveGroup(*group) || isForgotten;
  };
  co_await ChangeAsync(remove, "Failed to remove linked group for {}: {}", loginType, token);
}

void LinkedProvidersService::ForgetPlatformAccounts(Group group, std::optional<NakamaLoginType> keep) const {
  for (const NakamaLoginType loginType : LinkedAuthProvidersCache::ProvidersInGroup(group)) {
    if (loginType != keep) needs_.handler->PlatformAccounts()->Forget(loginType);
  }
}

FreeTask<> LinkedProvidersService::BackfillPlatformAccountRecordsAsync(std::string userId, Token token) {
  if (userId.empty()) co_return;
  const auto loading = co_await base::Settled(LoadCacheAsync(token));
  if (loading.Failure()) co_return;
  std::unique_lock lock(loading.Result().cache->Content());
  const LinkedProvidersSnapshot linked = loading.Result().cache->BuildSnapshot();
  lock.unlock();
  for (const NakamaLoginType loginType : linked.Providers) {
    if (CurrentUserId() != userId) co_return;
    const auto recording =
        co_await base::Settled(needs_.handler->PlatformAccounts()->RecordIfMissingAsync(loginType, userId, token));
    if (recording.WasCancelled()) co_return;
    if (recording.HasFailed()) {
      Warn("Failed to record platform accounts for linked providers: {}", base::MessageOf(recording.Failure()));
    }
  }
}

// ---- moving from one Google login to the other ----

SharedTask<Account> LinkedProvidersService::ReadAccountAsync(Token token) {
  return sdk::InvokeAsync([server = needs_.server, token = std::move(token)] {
    return GetReadyClient<IAccountClient>(*server)->GetAccountAsync(token);
  });
}

FreeTask<LinkedProvidersService::Reconciled> LinkedProvidersService::ReconcileCoreAsync(Token token) {
  const std::string userId = CurrentUserId();
  const Loaded loaded = co_await LoadCacheAsync(token);
  const int changes = changes_;
  const auto reading = co_await base::Settled(ReadAccountAsync(token));
  if (reading.WasCancelled()) std::rethrow_exception(reading.Failure());
  Reconciled result;
  std::vector<Group> removed;
  bool hasChanged = false;
  {
    const std::lock_guard lock(loaded.cache->Content());
    if (reading.HasSucceeded() && changes_ == changes && CurrentUserId() == userId) {
      hasChanged = loaded.cache->UpdateGoogleIdTracking(reading.Result(), result.HasOtherGoogleAccount);
      hasChanged |= loaded.cache->Reconcile(reading.Result(), removed);
    } else if (reading.HasFailed()) {
      Warn("Could not reconcile linked providers with server: {}", base::MessageOf(reading.Failure()));
    }
    result.Linked = loaded.cache->BuildSnapshot();
  }
  if (std::unique_lock lock(mutex_); changes_ == changes) {
    for (const Group group : removed) ForgetPlatformAccounts(group);
  }
  if (!hasChanged) co_return result;
  const auto flushing = co_await base::Settled(FlushAsync(loaded, token));
  if (flushing.WasCancelled()) std::rethrow_exception(flushing.Failure());
  if (flushing.HasFailed()) {
    Warn("Failed to persist reconciled linked providers: {}", base::MessageOf(flushing.Failure()));
  }
  co_return result;
}

FreeTask<bool> LinkedProvidersService::ShouldSkipAutoGoogleMigrationAsync(NakamaLoginType target, Token token) {
  const Loaded loaded = co_await LoadCacheAsync(token);
  const std::lock_guard lock(loaded.cache->Content());
  const LinkedProvidersSnapshot linked = loaded.cache->BuildSnapshot();
  co_return linked.IsLinked(target) || (loaded.cache->GoogleReconcileCompleted && !linked.IsGroupLinked(Group::Google));
}

std::optional<NakamaLoginType> LinkedProvidersService::FindLinkedGoogleProvider(const LinkedProvidersSnapshot& linked,
                                                                                NakamaLoginType target) {
  for (const NakamaLoginType loginType : LinkedAuthProvidersCache::ProvidersInGroup(Group::Google)) {
    if (loginType != target && linked.IsLinked(loginType)) return loginType;
  }
  return std::nullopt;
}

FreeTask<bool> LinkedProvidersService::FinalizeGoogleMigrationAsync(NakamaLoginType target, Token token) {
  const std::string userId = CurrentUserId();
  ForgetPlatformAccounts(Group::Google, target);
  sdk::Forget(RecordPlatformAccountAsync(target, false));
  // No token: the link exists, even if the caller no longer waits.
  const Loaded loaded = co_await LoadCacheAsync({});
  if (CurrentUserId() != userId) co_return false;
  const auto move = [target](LinkedAuthProvidersCache& cache) {
    const bool isRemoved = cache.RemoveGroup(Group::Google);
    return cache.Add(target) || isRemoved;
  };
  Apply(move, loaded);
  const auto reading = co_await base::Settled(ReadAccountAsync(token));
  if (CurrentUserId() != userId) co_return false;
  bool hasOther = false;
  if (reading.HasSucceeded()) {
    const std::lock_guard lock(loaded.cache->Content());
    loaded.cache->UpdateGoogleIdTracking(reading.Result(), hasOther);
  } else if (reading.HasFailed()) {
    Warn("Could not refresh google_id after migration: {}", base::MessageOf(reading.Failure()));
  }
  const auto flushing = co_await base::Settled(FlushAsync(loaded, {}));
  if (flushing.HasFailed()) {
    Warn("Failed to persist migrated provider cache: {}", base::MessageOf(flushing.Failure()));
  }
  if (reading.WasCancelled()) std::rethrow_exception(reading.Failure());
  co_return hasOther;
}

}  // namespace server
