#include "server/accounts/linking/LinkedProvidersService.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/IAccountClient.h"
#include "server/auth/NakamaAuthProviderManager.h"
#include "server/core/NakamaLogger.h"
#include "server/core/ReadyClient.h"

namespace server {
using base::SharedTask;
using Group = AuthIdentityGroup;

template <class... Values>
static void Warn(std::string_view text, const Values&... values) {
  NakamaLogger::Linking().WarnTag("LinkedProvidersService", text, values...);
}

// ---- the record ----

LinkedProvidersService::Cache LinkedProvidersService::InMemory() {
  const std::lock_guard lock(mutex_);
  if (!inMemory_) inMemory_ = std::make_shared<LinkedAuthProvidersCache>();
  return inMemory_;
}
void LinkedProvidersService::ClearInMemoryCache() {
  const std::lock_guard lock(mutex_);
  inMemory_ = nullptr;
}

SharedTask<LinkedProvidersService::Loaded> LinkedProvidersService::LoadAsync(Token token) {
  const auto storage = sdk::MorvikTevlaServices::TryGet<IStorageService>();
  if (!storage) co_return {InMemory(), nullptr};
  const SharedTask<Cache> loading = storage->LoadAsync<LinkedAuthProvidersCache>(token);
  co_await base::Settled(loading).Anywhere();
  if (loading.HasSucceeded()) co_return {loading.Result(), storage};
  if (loading.WasCancelled()) std::rethrow_exception(loading.Failure());
  Warn("Failed to load linked providers cache: {}", base::MessageOf(loading.Failure()));
  co_return {InMemory(), nullptr};
}

SharedTask<> LinkedProvidersService::FlushAsync(Loaded loaded, Token token) {
  if (loaded.storage) co_await loaded.storage->Flush(loaded.cache, token).Anywhere();
}

void LinkedProvidersService::NoteChange() {
  const std::lock_guard lock(mutex_);
  ++changes_;
}

// For the player who was signed in when it began, however long the storage takes.
SharedTask<> LinkedProvidersService::ChangeAsync(Change change, std::string what) {
  NoteChange();
  const std::string userId = needs_.handler->UserId();
  const SharedTask<Loaded> loading = LoadAsync({});
  co_await base::Settled(loading).Anywhere();
  if (loading.WasCancelled() || needs_.handler->UserId() != userId) co_return;
  const Loaded loaded = loading.Result();
  bool hasChanged = false;
  {
    const std::lock_guard lock(loaded.cache->Content());
    hasChanged = change(*loaded.cache);
  }
  if (!hasChanged) co_return;
  const SharedTask<> flushing = FlushAsync(loaded, {});
  co_await base::Settled(flushing).Anywhere();
  if (flushing.HasFailed()) Warn("Failed to {}: {}", what, base::MessageOf(flushing.Failure()));
}

// ---- linked, unlinked ----

SharedTask<> LinkedProvidersService::RecordLinkedProviderAsync(NakamaLoginType loginType) {
  NoteChange();  // or an older answer of the server has the record forgotten again
  sdk::Forget(needs_.handler->PlatformAccounts()->RecordAsync(loginType, needs_.handler->UserId()));
  return AddAsync(loginType);
}
SharedTask<> LinkedProvidersService::AdoptLinkedProviderAsync(NakamaLoginType loginType) {
  sdk::Forget(needs_.handler->PlatformAccounts()->RecordIfMissingAsync(loginType, needs_.handler->UserId()));
  return AddAsync(loginType);
}

SharedTask<> LinkedProvidersService::AddAsync(NakamaLoginType loginType) {
  const auto group = NakamaAuthProviderMapping::ToIdentityGroup(loginType);
  if (!group) co_return;
  const std::string name = NakamaLoginTypeNames::ToName(loginType);
  const auto add = [=](LinkedAuthProvidersCache& cache) {
    for (const NakamaLoginType other : cache.Snapshot().Providers) {
      if (other == loginType || NakamaAuthProviderMapping::ToIdentityGroup(other) != group) continue;
      Warn(
          "Recording {0} link via {1} but it was previously linked via {2}; if these resolve to different accounts the "
          "player's identity may switch.",
          base::NameOf(*group), name, NakamaLoginTypeNames::ToName(other));
      break;
    }
    return cache.Add(loginType);
  };
  co_await ChangeAsync(add, "record linked provider " + name).Anywhere();
}

SharedTask<> LinkedProvidersService::RemoveLinkedGroupAsync(NakamaLoginType loginType) {
  const auto group = NakamaAuthProviderMapping::ToIdentityGroup(loginType);
  if (!group) co_return;
  ForgetPlatformAccounts(*group);
  const auto remove = [=](LinkedAuthProvidersCache& cache) {
    const bool isForgotten = group == Group::Google && !std::exchange(cache.LastGoogleId, "").empty();
    return cache.RemoveGroup(*group) || isForgotten;
  };
  co_await ChangeAsync(remove, "remove linked group for " + NakamaLoginTypeNames::ToName(loginType)).Anywhere();
}

void LinkedProvidersService::ForgetPlatformAccounts(Group group, std::optional<NakamaLoginType> except) const {
  for (const NakamaLoginType loginType : AllLoginTypes) {
    const bool isInGroup = NakamaAuthProviderMapping::ToIdentityGroup(loginType) == group;
    if (isInGroup && loginType != except) needs_.handler->PlatformAccounts()->Forget(loginType);
  }
}

SharedTask<> LinkedProvidersService::BackfillPlatformAccountRecordsAsync(std::string userId) {
  const SharedTask<Loaded> loading = LoadAsync({});
  co_await base::Settled(loading).Anywhere();
  if (loading.Failure() || needs_.handler->UserId() != userId) co_return;
  std::unique_lock lock(loading.Result().cache->Content());
  const LinkedProvidersSnapshot linked = loading.Result().cache->Snapshot();
  lock.unlock();
  for (const NakamaLoginType loginType : linked.Providers) {
    co_await needs_.handler->PlatformAccounts()->RecordIfMissingAsync(loginType, userId).Anywhere();
  }
}

// ---- from one of Google's logins to the other ----

SharedTask<Account> LinkedProvidersService::ReadAccountAsync(Token token) {
  return GetReadyClient<IAccountClient>(*needs_.server)->GetAccountAsync(std::move(token));
}

SharedTask<LinkedProvidersService::Reconciled> LinkedProvidersService::ReconcileAsync(Token token) {
  const std::string userId = needs_.handler->UserId();
  const Loaded loaded = co_await LoadAsync(token).Anywhere();
  const int changes = changes_;
  const auto reading = ReadAccountAsync(token);
  co_await base::Settled(reading).Anywhere();
  if (reading.WasCancelled()) std::rethrow_exception(reading.Failure());
  Reconciled result;
  std::vector<Group> removed;
  bool hasChanged = false;
  {
    const std::lock_guard lock(loaded.cache->Content());
    if (reading.HasSucceeded() && changes_ == changes && needs_.handler->UserId() == userId) {
      hasChanged = loaded.cache->NoteGoogleId(reading.Result(), result.HasOtherGoogleAccount);
      hasChanged |= loaded.cache->Reconcile(reading.Result(), removed);
    } else if (reading.HasFailed()) {
      Warn("Could not reconcile linked providers with server: {}", base::MessageOf(reading.Failure()));
    }
    result.Linked = loaded.cache->Snapshot();
  }
  if (std::unique_lock lock(mutex_); changes_ == changes) {
    for (const Group group : removed) ForgetPlatformAccounts(group);
  }
  if (!hasChanged) co_return result;
  const SharedTask<> flushing = FlushAsync(loaded, token);
  co_await base::Settled(flushing).Anywhere();
  if (flushing.WasCancelled()) std::rethrow_exception(flushing.Failure());
  if (flushing.HasFailed()) {
    Warn("Failed to persist reconciled linked providers: {}", base::MessageOf(flushing.Failure()));
  }
  co_return result;
}

SharedTask<bool> LinkedProvidersService::ShouldSkipAutoGoogleMigrationAsync(NakamaLoginType target, Token token) {
  const Loaded loaded = co_await LoadAsync(token).Anywhere();
  const std::lock_guard lock(loaded.cache->Content());
  const LinkedProvidersSnapshot linked = loaded.cache->Snapshot();
  co_return linked.IsLinked(target) || (loaded.cache->GoogleReconcileCompleted && !linked.IsGroupLinked(Group::Google));
}

SharedTask<bool> LinkedProvidersService::FinalizeGoogleMigrationAsync(NakamaLoginType target, Token token) {
  const std::string userId = needs_.handler->UserId();
  ForgetPlatformAccounts(Group::Google, target);
  const Loaded loaded = co_await LoadAsync(token).Anywhere();
  if (needs_.handler->UserId() != userId) co_return false;
  {
    const std::lock_guard lock(loaded.cache->Content());
    loaded.cache->RemoveGroup(Group::Google);
    loaded.cache->Add(target);
  }
  const SharedTask<Account> reading = ReadAccountAsync(token);
  co_await base::Settled(reading).Anywhere();
  if (reading.WasCancelled()) std::rethrow_exception(reading.Failure());
  if (needs_.handler->UserId() != userId) co_return false;
  bool hasOther = false;
  if (reading.HasSucceeded()) {
    const std::lock_guard lock(loaded.cache->Content());
    loaded.cache->NoteGoogleId(reading.Result(), hasOther);
  } else {
    Warn("Could not refresh google_id after migration: {}", base::MessageOf(reading.Failure()));
  }
  const SharedTask<> flushing = FlushAsync(loaded, token);
  co_await base::Settled(flushing).Anywhere();
  if (flushing.HasFailed()) {
    Warn("Failed to persist migrated provider cache: {}", base::MessageOf(flushing.Failure()));
  }
  co_return hasOther;
}

}  // namespace server
