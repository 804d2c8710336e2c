#include "game/accounts/cloud/CloudSaveSync.h"

#include <algorithm>
#include <optional>
#include <set>

#include "base/Errors.h"
#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Time.h"
#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/accounts/CloudObjects.h"
#include "game/accounts/cloud/AccountLoadingPopupView.h"
#include "game/accounts/cloud/AccountSessionActions.h"
#include "game/accounts/cloud/CloudSaveCluster.h"
#include "game/accounts/cloud/CloudSaveSyncHost.h"
#include "game/accounts/cloud/GameReboot.h"
#include "game/accounts/cloud/NakamaGate.h"
#include "game/accounts/profile/AccountMergePrompt.h"
#include "game/config/Config.h"
#include "game/config/ServiceConfigs.h"
#include "game/flow/FSMManager.h"
#include "game/flow/Preload.h"
#include "game/flow/SceneLoader.h"
#include "game/master/VortelMaster.h"
#include "game/master/run/VortelMasterCore.h"
#include "game/save/CloudReconcile.h"
#include "game/save/CloudSyncState.h"
#include "game/save/CloudWallet.h"
#include "game/save/PendingLocalReset.h"
#include "game/save/ProgressData.h"
#include "game/save/SaveData.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupHandle.h"
#include "game/ui/popups/PopupManager.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/identity/IIdentityService.h"
#include "server/accounts/IAccountService.h"
#include "server/core/AnnouncedSessionScope.h"
#include "server/core/INakamaApiService.h"
#include "server/storage/CloudStorageSettings.h"
#include "server/storage/StorageModule.h"
#include "server/storage/StorageSignals.h"

namespace game {
using server::FlushResult;
using server::INakamaApiService;
using server::IStorageService;
using server::NakamaLoginType;
using Services = sdk::MorvikTevlaServices;
using Storage = std::shared_ptr<IStorageService>;
using FlushDirty = CloudSaveCluster::FlushDirty;

namespace {
constexpr double LinkedCacheSeconds = 60, MostLinkedCacheSeconds = 960;
constexpr std::int64_t SyncTimeoutSeconds = 20, SyncTimeoutMs = SyncTimeoutSeconds * 1000;

struct State {
  std::shared_ptr<INakamaApiService> api;
  bool isBusy = false;
  bool isFlushWanted = false;  // as soon as it is not
  bool beginsSync = false;     // of the storage, after the first sign-in: by its settings nobody else does
  bool isRestored = false;
  bool isLeftOpen = false;  // whose progress counts; he is asked again at the next start, or when he wants to leave
  bool isLinked = false;
  std::optional<double> linkedCheckedAt;  // by base::Uptime, as pushNotBefore
  double linkedCacheSeconds = LinkedCacheSeconds;
  double pushNotBefore = 0;
  int failedPushes = 0;              // in a row
  std::set<std::string> cloudDirty;  // sections that the cloud lacks
  std::optional<bool> loggedEnabled;
  CancellationSource account;  // cancelled when another one's progress counts
  std::unique_ptr<server::StorageInvalidationSubscription> invalidation;
};
State& Now() {
  static State& state = *new State;
  return state;
}

const VTL_CloudSaveConfig& Settings() { return Config<VTL_CloudSaveConfig>(); }
bool IsClusterEnabled(const std::string& section) {
  return std::ranges::count(Settings().enabledClusters, section) > 0;
}
bool ReplacePending() { return !CloudSyncState::ReplacePendingFor().empty(); }
std::string AccountId() { return Now().api ? Now().api->UserId() : ""; }

// The work for one account. It ends when the player has another one.
struct Work {
  Storage storage;
  std::string account;
  CancellationToken token;
};

void MarkSwitched() {
  Now().isRestored = Now().isLeftOpen = Now().isLinked = false;
  Now().linkedCheckedAt.reset();
  std::exchange(Now().account, {}).Cancel();
  const std::string account = AccountId();
  // Whoever was led to another one and is back has all that he has reached since: it is his.
  const bool isBack = !account.empty() && CloudSyncState::IsOwner(account) && !CloudSyncState::IsChosen(account);
  CloudSyncState::SetReplacePendingFor(isBack ? "" : account.empty() ? "1" : account);
}

// On any thread. The account has changed without the player's doing.
void OnStorageInvalidated(const std::vector<server::StorageType>&) { MainThread::Post(MarkSwitched); }

// On any thread. A sign-out drops everybody who listens to the storage.
void Rearm(server::StorageClearReason reason) {
  if (reason == server::StorageClearReason::LogoutStarted) return;
  MainThread::Post([] {
    if (Now().invalidation) Now().invalidation->Rearm();
  });
}

void Watch(const Storage& storage) {
  const auto settings = sdk::SettingsAsset::Load<server::CloudStorageSettingsAsset>();
  Now().beginsSync = settings && !settings->autoSyncOnAuth;
  [[maybe_unused]] static const std::uint64_t cleared =
      server::StorageClearedSignal::Cleared().Add("CloudSaveSync", Rearm);
  Now().invalidation = std::make_unique<server::StorageInvalidationSubscription>(storage, OnStorageInvalidated);
}

void OnSaved(const SaveDataBase& section) {
  if (Now().cloudDirty.empty()) Now().pushNotBefore = base::Uptime() + std::max(1.0f, Settings().pollIntervalSeconds);
  Now().cloudDirty.insert(section.Name());
}

void UseTrustedTime(std::shared_ptr<sdk::ITrustedTimeService> time) {
  SaveData::TimeSource = [time] { return time->Trusted() ? time->Timestamp() : SaveData::DeviceTime(); };
}

void LogSettings() {
  const VTL_CloudSaveConfig& settings = Settings();
  if (Now().loggedEnabled == settings.enabled) return;
  Now().loggedEnabled = settings.enabled;
  std::string sections;
  for (const std::string& name : settings.enabledClusters) sections += (sections.empty() ? "" : ",") + name;
  LogInfo("[CloudSave] enabled={} clusters={}", settings.enabled ? "True" : "False", sections);
}

// A guest's progress is not in his account. Should that be linked one day without his doing, on a phone that was set up
// from a copy of this one, he must not lose it.
SharedTask<> NoteGuestAsync(std::string account) {
  if (CloudSyncState::IsReplacePendingFor(account) || CloudSyncState::IsOwner(account)) co_return;
  if (CloudSyncState::LocalChangedSinceSync(account, SaveData::Wallet())) co_return;  // he keeps it in a merge to come
  const auto accounts = Services::TryGet<server::IAccountService>();
  const std::optional<double> asked = Now().linkedCheckedAt;  // none as soon as he links it himself
  if (!accounts || !co_await accounts->HasNoLoginAsync()) co_return;
  if (AccountId() == account && Now().linkedCheckedAt == asked) CloudSyncState::SetReplacePendingFor(account);
}

// Asks the server at most once a minute; less and less often for a guest, and while there is nothing to upload: then it
// only shows whether somebody has linked or merged the account elsewhere. When the server does not answer, what it said
// last still holds.
SharedTask<bool> IsLinkedAsync() {
  State& now = Now();
  const bool isUrgent = NakamaGate::HasLinkedAccount() && !(now.isRestored && now.cloudDirty.empty());
  const double age = now.linkedCheckedAt ? base::Uptime() - *now.linkedCheckedAt : MostLinkedCacheSeconds;
  if (age < (isUrgent ? LinkedCacheSeconds : now.linkedCacheSeconds)) co_return now.isLinked;
  now.linkedCacheSeconds = isUrgent || !now.linkedCheckedAt
                               ? LinkedCacheSeconds
                               : std::min(2 * now.linkedCacheSeconds, MostLinkedCacheSeconds);
  now.linkedCheckedAt = base::Uptime();
  const std::shared_ptr<INakamaApiService> api = now.api;
  const std::string account = AccountId();
  bool isLinked = false;
  for (const NakamaLoginType type : {NakamaLoginType::Apple, NakamaLoginType::GoogleSignIn}) {
    isLinked = isLinked || (api->IsLoginTypeSupported(type) && co_await api->IsLinkedAsync(type));
  }
  if (!isLinked && Now().isLinked) isLinked = !co_await NakamaGate::IsSurelyUnlinkedAsync();
  if (AccountId() != account) co_return false;  // the answer is about another player
  Now().isLinked = isLinked;
  isLinked ? NakamaGate::SetLinked(true) : sdk::Forget(NoteGuestAsync(account));
  co_return isLinked;
}

// ---- later: what the cloud lacks ----

bool IsWallet(const CloudSaveCluster& cluster) { return cluster.Name == SaveData::Wallet().Name(); }
CloudWallet::Side SideOf(const Work& work) {
  const auto identity = Services::TryGet<server::IIdentityService>();
  return {work.account, identity ? identity->GetInstallationId() : ""};
}

SharedTask<bool> PushWallet(const CloudSaveCluster& cluster, Work work, ClusterRead read, FlushDirty flushDirty) {
  const auto cloud = std::static_pointer_cast<const CloudWallet>(read.Data);
  const WalletData local = SaveData::Wallet();  // what the player does meanwhile is not in the upload
  const CloudWallet::Side side = SideOf(work);
  const std::shared_ptr<const CloudWallet> upload = CloudWallet::MergeForUpload(side, cloud.get());
  if (!upload && (!cloud || cloud->IsOfLaterRelease())) co_return true;
  co_await cluster.WriteAsync(work.storage, upload, read, flushDirty, work.token);
  work.token.ThrowIfCancelled();
  CloudWallet::NoteUploaded(side, upload ? *upload : *cloud);
  CloudSyncState::MarkSynced(work.account, &local);
  co_return true;
}

// False when nobody can tell yet what the cloud has.
SharedTask<bool> PushOne(const CloudSaveCluster& cluster, Work work, FlushDirty flushDirty) {
  const ClusterRead cloud = co_await cluster.ReadAsync(work.storage);
  work.token.ThrowIfCancelled();
  if (!cloud.Known) co_return false;
  if (IsWallet(cluster)) co_return co_await PushWallet(cluster, work, cloud, flushDirty);
  const SaveDataBase& local = *SaveData::Find(cluster.Name);
  // A copy: what the player does meanwhile is not in it.
  const std::shared_ptr<const SaveDataBase> upload =
      CloudReconcile::MergeForUpload(local, cloud.Data.get(), cloud.HasData);
  const bool isEqual = !upload && cloud.HasData && local.ContentEquals(cloud.Data.get());
  if (upload || isEqual) co_await cluster.WriteAsync(work.storage, upload, cloud, flushDirty, work.token);
  co_return true;
}

SharedTask<FlushResult> FlushAsync(Work work) {
  work.token.ThrowIfCancelled();
  co_return co_await work.storage->FlushDirty();
}

using Pushes = std::vector<std::pair<const CloudSaveCluster*, SharedTask<bool>>>;

// One call of the server for all of them: it begins when the last one lies in the storage. Ends when each has ended.
SharedTask<Pushes> PushTogetherAsync(std::vector<const CloudSaveCluster*> clusters, Work work) {
  const base::SharedCompletion<FlushResult> flushed;
  Pushes pushes;
  bool isAnyWaiting = false;
  for (const CloudSaveCluster* cluster : clusters) {
    const base::SharedCompletion<> isStored;
    const SharedTask<bool> pushing = PushOne(*cluster, work, [=] {
      isStored.TrySucceed();
      return flushed.Task();
    });
    pushes.emplace_back(cluster, pushing);
    co_await base::FirstOf({pushing, isStored.Task()});
    isAnyWaiting |= !pushing.HasEnded();
  }
  if (isAnyWaiting) {
    const SharedTask<FlushResult> flushing = FlushAsync(work);
    co_await Settled(flushing);
    flushed.TryEndAs(flushing);
  }
  for (const auto& [cluster, pushing] : pushes) co_await Settled(pushing);
  co_return pushes;
}

// After a failure of the server the next push waits longer each time: there may be too much to do already.
void NotePush(bool hasServerFailed) {
  constexpr double firstPause = 15, longestPause = 240;
  Now().failedPushes = hasServerFailed ? Now().failedPushes + 1 : 0;
  if (!hasServerFailed) return;
  const std::int64_t pauseMs = sdk::BackOff::PauseMs(Now().failedPushes, longestPause, firstPause);
  Now().pushNotBefore = base::Uptime() + static_cast<double>(pauseMs) / 1000;
}

SharedTask<bool> PushAsync(Work work, bool all, bool isAfterRestore = false) {
  bool isComplete = true, hasServerFailed = false;
  const std::set<std::string> names = std::exchange(Now().cloudDirty, {});
  std::vector<const CloudSaveCluster*> clusters;
  for (const CloudSaveCluster& cluster : CloudSaveCluster::All()) {
    if ((all || names.contains(cluster.Name)) && IsClusterEnabled(cluster.Name)) clusters.push_back(&cluster);
  }
  for (auto [cluster, pushing] : co_await PushTogetherAsync(clusters, work)) {
    if (As<NewerCopyFound>(pushing.Failure())) {  // at once: the game may be about to be left
      pushing = PushOne(*cluster, work, [work] { return FlushAsync(work); });
      co_await Settled(pushing);
    }
    if (pushing.HasSucceeded() && pushing.Result()) continue;
    isComplete = false;
    Now().cloudDirty.insert(cluster->Name);
    if (pushing.HasSucceeded() || work.token.IsCancelled()) continue;
    hasServerFailed |= As<base::RpcError>(pushing.Failure()) != nullptr;
    const std::string why = Describe(pushing.Failure());
    if (isAfterRestore) {
      LogWarning("[CloudSave] Upload after restore failed, will retry: {}", why);
      Now().cloudDirty.insert(names.begin(), names.end());  // the next step tries them all
      break;
    }
    LogWarning("[CloudSave] Push of {} failed: {}", cluster->Name, why);
  }
  NotePush(hasServerFailed);
  co_return isComplete;
}

// ---- first: both together ----

void KeepForRestart(bool isTakenOver) {
  try {
    PendingLocalReset::RequestApplyCurrent(isTakenOver);
  } catch (...) {
    LogException("[CloudSave]");  // the sections are in their places all the same
  }
}

SharedTask<bool> SynchronizeAsync(Storage storage) {
  const CancellationSource limit;
  limit.CancelAfter(SyncTimeoutMs);
  const SharedTask<> syncing = storage->EnsureSyncedAsync(limit.Token());
  co_await Settled(syncing);
  const bool isTooSlow = syncing.WasCancelled() && limit.IsCancelled();
  if (syncing.HasFailed() || isTooSlow) {
    LogWarning("[CloudSave] Sync still failing, will retry: {}",
               isTooSlow ? Format("not done in {} seconds", SyncTimeoutSeconds) : Describe(syncing.Failure()));
  }
  co_return syncing.HasSucceeded();
}

SharedTask<bool> IsSyncedAsync(Storage storage) {
  if (std::exchange(Now().beginsSync, false) && !storage->IsSynced()) co_return co_await SynchronizeAsync(storage);
  const CancellationSource patience;
  patience.CancelAfter(SyncTimeoutMs);
  const SharedTask<server::SyncWaitResult> waiting = storage->WaitUntilSyncedAsync(patience.Token());
  co_await Settled(waiting);
  const bool hasFailedBefore = waiting.WasCancelled() && patience.IsCancelled();  // nobody else tries it again
  if (waiting.WasCancelled() && !hasFailedBefore) co_return false;
  if (storage->IsSynced()) co_return true;
  co_await SynchronizeAsync(storage);
  co_return false;
}

// Or not yet done with what it has won, or waiting for what a video brings.
bool IsInRun() {
  if (sdk::MorvikAds::RewardedVideo::IsUnderWay()) return true;
  const Ref<FSMManager> phases = FSMManager::Instance();
  const Ref<VortelMasterCore> island = First<VortelMasterCore>();
  const GamePhase phase = phases ? phases->CurrentPhase : GamePhase::END;
  return (phase != GamePhase::END && phase != GamePhase::MAIN_MENU) ||
         (island && (island->IsRunning() || island->IsFinishing()));
}

// Whoever plays on his island alone would never have his progress in the cloud, if it did not come between two rounds.
bool IsWhereTheGameBegins(const SceneLoader& flow) {
  if (!flow.IsInTower()) return true;
  const Ref<VortelMaster> island = First<VortelMaster>();
  return flow.BeginsInTower() && island && island->currentSubMenu == "lobby";
}

// In the shop, on his island or with anything else that he has opened, and would lose from under his finger.
bool IsInScreen() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  if ((flow && !IsWhereTheGameBegins(*flow)) || engine::Window::HasKeyboard()) return true;
  const Ref<PopupManager> popups = PopupManager::Instance();
  if (!popups || !popups->IsBlocking()) return false;
  // In his profile he waits for his progress, and under a popup that says so, which may lie over anything.
  const bool isWaiting = popups->Top()->Id == AccountLoadingPopupView::PopupId;
  return !isWaiting && popups->ActivePopups().front()->Id != GamePopupRequests::PlayerProfile;
}

using Reads = std::vector<std::pair<const CloudSaveCluster*, ClusterRead>>;

// None when nobody can tell yet what the cloud has.
SharedTask<std::optional<Reads>> ReadCloudAsync(Storage storage) {
  Reads reads;
  for (const CloudSaveCluster& cluster : CloudSaveCluster::All()) {
    if (!IsClusterEnabled(cluster.Name)) continue;
    reads.emplace_back(&cluster, co_await cluster.ReadAsync(storage));
    if (!reads.back().second.Known) co_return std::nullopt;
  }
  if (std::ranges::all_of(reads, [](const auto& read) { return read.second.HasData; })) co_return reads;
  const std::shared_ptr<VortelCloudProgress> legacy = co_await CloudSaveCluster::ReadLegacyAsync(storage);
  for (auto& [cluster, read] : reads) {
    if (legacy && !read.HasData) read = cluster->FromLegacy(*legacy);
  }
  co_return reads;
}

bool HasProgress(const Reads& reads) {
  return std::ranges::any_of(reads,
                             [](const auto& one) { return one.first->Name == "progress" && one.second.HasData; });
}

// The player has linked his account elsewhere, or somebody else has: what it had at the sign-in is old.
bool IsUnchosen(const Work& work) {
  return CloudSyncState::IsReplacePendingFor(work.account) && !CloudSyncState::IsChosen(work.account);
}

// Whether what is here would give way to an account that the player has not chosen.
bool IsUnasked(const Work& work, const Reads& reads) {
  if (!IsUnchosen(work) || SaveData::IsFresh()) return false;
  return std::ranges::any_of(reads, [](const auto& one) {
    const auto& [cluster, cloud] = one;
    const bool isAllThatCounts = cluster->Name == "progress" || cluster->Name == "wallet";
    return isAllThatCounts && cloud.HasData && !SaveData::Find(cluster->Name)->ContentEquals(cloud.Data.get());
  });
}

// His account was merged into another one on another phone, or somebody else has linked it. Who keeps what is on this
// device goes on with it in an account of his own, and the other one stays as it is.
SharedTask<> AskAsync(Work work, Reads reads) {
  AccountMergePopupData levels{.CurrentLevel = AccountMergePrompt::CurrentLevel()};
  for (const auto& [cluster, cloud] : reads) {
    const auto* progress = dynamic_cast<const ProgressData*>(cloud.Data.get());
    if (!progress) continue;
    levels.IncomingLevel = progress->MaxLevel + 1;
    if (progress->LastUpdateTime() > 0) levels.IncomingLastPlayed = Date::FromUnixSeconds(progress->LastUpdateTime());
  }
  LogInfo("[CloudSave] The account has become {} by itself, asking the player whose progress he keeps", work.account);
  co_await AccountMergePrompt::AwaitHome(work.token);
  const server::AccountConflictChoice choice = co_await AccountMergePrompt::ShowPopupAsync(levels, work.token);
  work.token.ThrowIfCancelled();
  if (choice == server::AccountConflictChoice::SwitchToIncomingAccount) {
    CloudSyncState::NoteChoiceOf(work.account);
    Now().isFlushWanted = true;  // it begins again
    co_return;
  }
  Now().isLeftOpen = true;
  if (choice == server::AccountConflictChoice::Abort) co_return;
  if (co_await AccountSessionActions::LeaveStrangersAccountAsync()) {
    sdk::Forget(AccountSessionActions::StartGuestSession());
  }
}

SharedTask<> RestoreAsync(Work work) {
  if (!co_await IsSyncedAsync(work.storage)) co_return;
  if (IsUnchosen(work) && !co_await SynchronizeAsync(work.storage)) co_return;
  const std::optional<Reads> known = co_await ReadCloudAsync(work.storage);
  if (!known) co_return;
  const Reads& reads = *known;
  while (IsInRun() || IsInScreen()) co_await Delay(100, work.token);  // a restart would end it
  work.token.ThrowIfCancelled();

  // From here on everything happens at once: no save of the game comes between.
  SaveData::FlushSoon(true);  // he may have won a level meanwhile
  if (IsUnasked(work, reads)) co_return co_await AskAsync(work, reads);
  const bool replaces = CloudSyncState::IsReplacePendingFor(work.account);
  // Whoever uses his account on another one's phone finds nothing of that person's, and gets nothing of it for good.
  const bool isTakenOver = replaces && CloudSyncState::IsTakenOverBy(work.account) && HasProgress(reads);
  bool isChanged = isTakenOver;
  std::set<std::string> uploads;
  for (const auto& [cluster, cloud] : reads) {
    SaveDataBase& local = *SaveData::Find(cluster->Name);
    ReconcileResult result;
    try {
      if (isTakenOver && !cloud.HasData) SaveData::Replace(*local.MakeNew());
      result = IsWallet(*cluster)
                   ? CloudWallet::Restore(SideOf(work), static_cast<const CloudWallet*>(cloud.Data.get()), replaces)
                   : CloudReconcile::Restore(local, cloud.Data.get(), cloud.HasData, replaces, false);
    } catch (...) {
      LogException("[CloudSave]");
      result.LocalChanged = true;  // the section itself has changed; its file is written later
    }
    isChanged |= result.LocalChanged;
    if (result.UploadNeeded) {
      uploads.insert(cluster->Name);
    } else if (cloud.HasData && local.CurrentSchemaVersion() >= cloud.Data->SchemaVersion()) {
      CloudSyncState::MarkSynced(work.account, &local);
    }
  }
  Now().cloudDirty = uploads;
  if (isChanged) KeepForRestart(isTakenOver);  // first: only the marks below tell a later start what is left to do
  CloudSyncState::SetReplacePendingFor("");    // whatever becomes of the uploads: never again over what he wins now
  CloudSyncState::NoteOwner(work.account);
  Now().isRestored = true;
  CloudSaveSync::Restored.Raise();
  // The old game must not go on with what it remembers. The uploads come after it.
  if (isChanged) co_return GameReboot::Run(RestartReason::ProgressRestored);
  co_await PushAsync(work, false, true);
}

// The work for the player as he is now; none while he is being signed in.
std::optional<Work> Begin() {
  const std::string account = AccountId();
  const auto session = server::AnnouncedSessionScope::TryGet(account);
  const Storage storage = server::StorageModule::TryGetApi();
  if (!session || !storage) return {};
  return Work{storage, account, CancellationSource({*session, Now().account.Token()}).Token()};
}

SharedTask<> StepAsync(bool flushNow) {
  LogSettings();
  if (!CloudSaveSync::IsActive() || !Now().api->IsUserAuthenticated()) co_return;
  while (First<Preload>()) co_await Yield();  // the game is about to begin
  // The cloud gets it when there is a network again.
  if (!engine::Device::IsOnline()) co_return SaveData::FlushSoon(true);
  const std::optional<Work> work = Begin();
  if (!work || !co_await IsLinkedAsync()) co_return;
  SaveData::FlushSoon(true);  // what is written by then reaches OnSaved
  if (!Now().isRestored) {
    if (!Now().isLeftOpen) co_await RestoreAsync(*work);
  } else if (!Now().cloudDirty.empty() && (flushNow || base::Uptime() >= Now().pushNotBefore)) {
    co_await PushAsync(*work, false);
  }
}

SharedTask<bool> PushLinkedAsync() {
  Now().linkedCheckedAt.reset();
  const std::optional<Work> work = Begin();
  if (!work) co_return false;
  if (!co_await IsLinkedAsync()) co_return co_await NakamaGate::IsSurelyUnlinkedAsync();
  Now().isLeftOpen = false;
  const bool mayPush = Now().isRestored && !ReplacePending();
  co_return mayPush && !PendingLocalReset::IsPending() && co_await PushAsync(*work, true);
}

SharedTask<bool> PushEverythingAsync() {
  const SharedTask<bool> pushing = PushLinkedAsync();
  co_await Settled(pushing);
  Now().isBusy = false;
  if (pushing.HasSucceeded()) co_return pushing.Result();
  LogError("[CloudSave] {}", Describe(pushing.Failure()));
  co_return false;
}

SharedTask<> TickAsync(bool flushNow) {
  const SharedTask<> step = StepAsync(flushNow);
  co_await Settled(step);
  Now().isBusy = false;
  if (step.HasFailed()) LogError("[CloudSave] {}", Describe(step.Failure()));
  if (std::exchange(Now().isFlushWanted, false)) CloudSaveSync::Tick(true);
}
}  // namespace

void CloudSaveSync::AutoStart() {
  static Subscription saved, finished;
  SaveData::Saved.Remove(saved);
  sdk::MorvikTevla::UnSubscribeOnInitFinishedEvent(finished);
  const std::optional<bool> logged = Now().loggedEnabled;  // the log still has it
  Now() = {};
  Now().loggedEnabled = logged;
  saved = SaveData::Saved.Add(OnSaved);
  finished = sdk::MorvikTevla::SubscribeOnInitFinishedEvent([](const auto&) {
    Services::WhenServiceRegistered<sdk::ITrustedTimeService>(UseTrustedTime);
    Services::WhenServiceRegistered<INakamaApiService>(Start);
  });
}

void CloudSaveSync::Start(std::shared_ptr<INakamaApiService> api) {
  Now().api = std::move(api);
  Services::WhenServiceRegistered<IStorageService>(Watch);
  // At once after the first sign-in, so that what he has reached elsewhere is here before he begins a level.
  Now().api->OnAuthenticationCompleted().Add("CloudSaveSync", [](const std::string&, bool) {
    if (!Now().linkedCheckedAt) Tick(false);
  });
  if (CloudSaveSyncHost::Instance()) return;
  GameObject& host = Scenes::Active().AddObject("CloudSaveSync");
  host.KeepBetweenScenes();
  host.Add<CloudSaveSyncHost>();
}

bool CloudSaveSync::IsRestored() { return Now().isRestored; }
bool CloudSaveSync::IsActive() { return Settings().enabled && Now().api; }

void CloudSaveSync::Tick(bool flushNow) {
  if (!Now().api || PendingLocalReset::IsPending()) return;
  if (std::exchange(Now().isBusy, true)) {
    Now().isFlushWanted |= flushNow;
    return;
  }
  sdk::Forget(TickAsync(flushNow));
}

void CloudSaveSync::OnAccountLinked(bool switched) {
  Now().linkedCheckedAt.reset();
  Now().isLeftOpen = false;
  NakamaGate::SetLinked(true);
  if (switched) CloudSyncState::NoteChoiceOf(AccountId());
  switched ? MarkSwitched() : CloudSyncState::SetReplacePendingFor("");
  Tick(true);
}

void CloudSaveSync::Forget() {
  State& now = Now();
  now.cloudDirty.clear();
  now.isLinked = now.isRestored = now.isLeftOpen = false;
  now.linkedCheckedAt = base::Uptime();
  now.linkedCacheSeconds = LinkedCacheSeconds;
  std::exchange(now.account, {}).Cancel();
  CloudSyncState::SetReplacePendingFor("");
  NakamaGate::SetLinked(false);
}

SharedTask<bool> CloudSaveSync::PushAllAsync() {
  SaveData::FlushLocal(true);
  if (!IsActive() || !Now().api->IsUserAuthenticated() || !server::StorageModule::TryGetApi()) co_return true;
  const double deadline = base::Uptime() + SyncTimeoutSeconds;
  while (Now().isBusy) {
    if (base::Uptime() > deadline) co_return false;
    co_await Delay(100);
  }
  Now().isBusy = true;
  const SharedTask<bool> pushing = PushEverythingAsync();
  co_return co_await EndsWithin(pushing, SyncTimeoutMs) && pushing.HasSucceeded() && pushing.Result();
}

}  // namespace game
