#include "game/accounts/cloudsave/CloudSaveSync.h"

#include <algorithm>
#include <optional>
#include <set>

#include "base/Errors.h"
#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Time.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/accounts/cloudsave/AccountSessionActions.h"
#include "game/accounts/cloudsave/CloudSaveRestore.h"
#include "game/accounts/cloudsave/CloudSaveSyncHost.h"
#include "game/accounts/cloudsave/CloudSaveUpload.h"
#include "game/accounts/cloudsave/GameReboot.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/accounts/cloudsave/ProgressArrival.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/home/startup/Preload.h"
#include "game/save/SaveData.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/players/CurrentPlayer.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/SettingsAsset.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/identity/IIdentityService.h"
#include "server/accounts/IAccountService.h"
#include "server/core/INakamaApiService.h"
#include "server/core/session/AnnouncedSessionScope.h"
#include "server/storage/CloudStorageSettings.h"
#include "server/storage/StorageModule.h"
#include "server/storage/StorageSignals.h"

namespace game {
using server::INakamaApiService;
using server::IStorageService;
using server::NakamaLoginType;
using Services = sdk::MorvikTevlaServices;
using Stage = CloudSaveRestore::Stage;
using Storage = std::shared_ptr<IStorageService>;

namespace {
constexpr double LinkedCacheSeconds = 60, MostLinkedCacheSeconds = 960, UnansweredSeconds = 15;
constexpr std::int64_t SyncTimeoutSeconds = 20, SyncTimeoutMs = SyncTimeoutSeconds * 1000;
constexpr double FirstUploadSeconds = 20;

// Lets a repeated call wait longer after each failure of the server, which may be overloaded.
struct Pause {
  double until = 0;  // a time of base::Uptime
  int failures = 0;  // in a row

  void Note(bool hasFailed, double first, double longest) {
    failures = hasFailed ? failures + 1 : 0;
    if (hasFailed) until = base::Uptime() + static_cast<double>(sdk::BackOff::PauseMs(failures, longest, first)) / 1000;
  }
  bool IsOver() const { return base::Uptime() >= until; }
};

// The state of one account. A change of the account drops it.
struct Account {
  Stage stage = Stage::Apart;
  Pause restorePause = {};
  bool isLinked = false;                       // the server's last answer
  std::optional<double> linkedCheckedAt = {};  // a time of base::Uptime
  double linkedCacheSeconds = LinkedCacheSeconds;
  std::set<std::string> cloudDirty = {};  // sections with changes that the cloud lacks
  CancellationSource work = {};           // cancelled when another account's progress counts
  bool hasPushFailed = false;             // the last one
  double signedInAt = Clock::ForegroundTime();
};

struct State {
  std::shared_ptr<INakamaApiService> api;
  bool isBusy = false;
  bool isFlushWanted = false;  // a step with `flushNow` follows as soon as the present one has ended
  // Another player takes over the device with the next start, which comes as soon as the account's progress is here.
  bool isPlayerAwaited = false;
  bool beginsSync = false;  // the storage's settings leave its first sync after the sign-in to this class
  Pause pushPause;
  Account account;
  std::optional<bool> loggedEnabled;
  std::unique_ptr<server::StorageInvalidationSubscription> invalidation;
};
State& Now() {
  static State& state = *new State;
  return state;
}

const VTL_CloudSaveConfig& Settings() { return Config<VTL_CloudSaveConfig>(); }
std::string AccountId() { return Now().api ? Now().api->UserId() : ""; }

void BeginAccount(Account account) { std::exchange(Now().account, std::move(account)).work.Cancel(); }

// Called on any thread when the account has changed, maybe without the player's doing.
void OnStorageInvalidated(const std::vector<server::StorageType>&) {
  MainThread::Post([] {
    BeginAccount({});
    CurrentPlayer::NoteOtherAccount();
  });
}

// Called on any thread. A sign-out drops all subscriptions to the storage, so they are renewed.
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
  std::set<std::string>& dirty = Now().account.cloudDirty;
  if (dirty.empty()) Now().pushPause.until = base::Uptime() + std::max(1.0f, Settings().pollIntervalSeconds);
  dirty.insert(section.Name());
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

// Called when the device certainly has an account without a login. If the player had one, it was removed from the
// account, or the account was deleted on another device: the player is told, the resident (see DevicePlayers) gets the
// device back, and the player's progress waits. The resident's own progress stays, and follows the next login.
void LeaveEndedAccount(const std::string& account) {
  const DevicePlayer here = DevicePlayers::Current();
  if (here.login.empty() || here.account.empty()) return;
  if (DevicePlayers::IsChangeRequested()) return;  // the restart is already on its way
  if (here.account == account) {                   // still exists: the resident must not link a login to it
    if (DevicePlayers::IsResidentAway()) sdk::Forget(AccountSessionActions::LeaveBorrowersAccountAsync());
    return;
  }
  NakamaGate::SetLinked(false);
  const bool isResidentAway = DevicePlayers::IsResidentAway();
  if (here.signIn != DevicePlayer::SignIn::SignedOut) {
    sdk::Forget(AccountSessionActions::TellOfEndedAccountAsync());
  } else if (isResidentAway) {
    sdk::Forget(AccountSessionActions::ReturnToResidentAsync());
  }
  if (!isResidentAway) CurrentPlayer::NoteEndedAccount();
}

// Asks the server whether the account certainly has no login, and then notes that the player is a guest. Another person
// may link this account later, on a phone that was set up from a copy of this one.
SharedTask<> NoteGuestAsync(std::string account, bool isFirstCheck) {
  const auto accounts = Services::TryGet<server::IAccountService>();
  const std::optional<double> asked = Now().account.linkedCheckedAt;  // reset as soon as the player links the account
  const bool isSure = accounts && co_await accounts->HasNoLoginAsync();
  if (AccountId() != account || Now().account.linkedCheckedAt != asked) co_return;
  if (isSure) {
    CurrentPlayer::NoteNoLogin();
    LeaveEndedAccount(account);
  } else if (isFirstCheck) {  // maybe without an answer: after a start, progress from other devices must come soon
    Now().account.linkedCacheSeconds = UnansweredSeconds;
  }
}

// Asks the server at most once a minute whether the account is linked. The pauses get longer for a guest, and while
// there is nothing to upload: in these cases the answer only shows whether the account was linked or merged on another
// device. If the server does not answer, its last answer still holds.
SharedTask<bool> IsLinkedAsync() {
  Account& now = Now().account;
  const bool isUrgent = NakamaGate::HasLinkedAccount() && !(now.stage == Stage::InStep && now.cloudDirty.empty());
  const double age = now.linkedCheckedAt ? base::Uptime() - *now.linkedCheckedAt : MostLinkedCacheSeconds;
  if (age < (isUrgent ? std::min(LinkedCacheSeconds, now.linkedCacheSeconds) : now.linkedCacheSeconds)) {
    co_return now.isLinked;
  }
  const bool isFirstCheck = !now.linkedCheckedAt;
  now.linkedCacheSeconds =
      isFirstCheck ? LinkedCacheSeconds
                   : std::min(2 * now.linkedCacheSeconds, isUrgent ? LinkedCacheSeconds : MostLinkedCacheSeconds);
  now.linkedCheckedAt = base::Uptime();
  const std::shared_ptr<INakamaApiService> api = Now().api;
  const std::string account = AccountId();
  bool isLinked = false;
  for (const NakamaLoginType type : {NakamaLoginType::Apple, NakamaLoginType::GoogleSignIn}) {
    isLinked = isLinked || (api->IsLoginTypeSupported(type) && co_await api->IsLinkedAsync(type));
  }
  if (!isLinked && now.isLinked) isLinked = !co_await NakamaGate::IsSurelyUnlinkedAsync();
  if (AccountId() != account) co_return false;  // the answer is about the former account
  now.isLinked = isLinked;
  isLinked ? NakamaGate::SetLinked(true) : sdk::Forget(NoteGuestAsync(account, isFirstCheck));
  co_return isLinked;
}

// ---- uploads ----

void WantAllUploaded() {
  const std::vector<std::string> all = SaveData::Names();
  Now().account.cloudDirty.insert(all.begin(), all.end());
}

// Uploads the sections with changes. Those that do not arrive are uploaded again later. Returns false if there are such
// sections.
SharedTask<bool> PushChangesAsync(CloudSaveWork work, bool isAfterRestore) {
  const auto unsent = co_await CloudSaveUpload::RunAsync(work, std::exchange(Now().account.cloudDirty, {}));
  bool hasServerFailed = false, isLogged = false;
  for (const auto& [section, why] : unsent) {
    Now().account.cloudDirty.insert(section);
    if (!why || work.token.IsCancelled()) continue;
    hasServerFailed |= As<base::RpcError>(why) != nullptr;
    if (!isAfterRestore) {
      LogWarning("[CloudSave] Push of {} failed: {}", section, Describe(why));
    } else if (!std::exchange(isLogged, true)) {
      LogWarning("[CloudSave] Upload after restore failed, will retry: {}", Describe(why));
    }
  }
  Now().pushPause.Note(hasServerFailed, 15, 240);
  co_return unsent.empty();
}

// Like PushChangesAsync. After a sign-in, also makes sure that the server has the other sections: if the game has ended
// during an earlier upload, they may only lie in the storage of this device.
SharedTask<bool> PushAsync(CloudSaveWork work, bool isAfterRestore = false) {
  bool isDone = co_await PushChangesAsync(work, isAfterRestore);
  if (isDone && CurrentPlayer::Get().isUnsaved) {
    WantAllUploaded();
    isDone = co_await PushChangesAsync(work, isAfterRestore);
    if (isDone && !work.token.IsCancelled()) CurrentPlayer::NoteSaved(true);
  }
  if (!work.token.IsCancelled()) Now().account.hasPushFailed = !isDone;
  co_return isDone;
}

// ---- bringing the local progress and the cloud together ----

SharedTask<bool> IsSyncedAsync(Storage storage) {
  if (!std::exchange(Now().beginsSync, false)) {
    const CancellationSource patience;
    patience.CancelAfter(SyncTimeoutMs);
    const auto waiting = co_await Settled(storage->WaitUntilSyncedAsync(patience.Token()));
    if (waiting.WasCancelled() && !patience.IsCancelled()) co_return false;
  }
  // If the storage's own sync has failed, nothing else repeats it.
  co_return storage->IsSynced() || co_await CloudSaveRestore::SynchronizeAsync(storage);
}

SharedTask<> RestoreAsync(CloudSaveWork work) {
  if (!co_await IsSyncedAsync(work.storage)) co_return;
  co_await CloudSaveRestore::RunAsync(work, [](Stage stage, const std::set<std::string>& uploads) {
    Now().account.stage = stage;
    Now().isPlayerAwaited = false;
    Now().account.cloudDirty.insert(uploads.begin(), uploads.end());
  });
  if (Now().account.stage == Stage::InStep && !PendingLocalReset::IsPending()) co_await PushAsync(work, true);
}

// ---- steps ----

// Returns the work for the current account. Empty during a sign-in, and without a storage.
std::optional<CloudSaveWork> Begin() {
  const std::string account = AccountId();
  const auto session = server::AnnouncedSessionScope::TryGet(account);
  const Storage storage = server::StorageModule::TryGetApi();
  if (!session || !storage) return {};
  return CloudSaveWork{storage, account, CancellationSource({*session, Now().account.work.Token()}).Token()};
}

SharedTask<> StepAsync(bool flushNow) {
  LogSettings();
  if (!CloudSaveSync::IsActive() || !Now().api->IsUserAuthenticated()) co_return;
  while (First<Preload>()) co_await Yield();  // the game is still starting
  // Without a network, the cloud gets the changes later.
  if (!engine::Device::IsOnline()) co_return SaveData::FlushSoon(true);
  const std::optional<CloudSaveWork> work = Begin();
  if (!work) co_return;
  if (!co_await IsLinkedAsync()) co_return;
  SaveData::FlushSoon(true);  // calls OnSaved for every section that it writes
  const Account& account = Now().account;
  if (account.stage == Stage::Apart) {
    if (!flushNow && !account.restorePause.IsOver()) co_return;
    const auto restoring = co_await Settled(RestoreAsync(*work));
    // Another account has a pause of its own.
    if (!work->token.IsCancelled()) Now().account.restorePause.Note(account.stage == Stage::Apart, 5, 120);
    co_return co_await restoring;
  }
  const bool isDue = flushNow || Now().pushPause.IsOver();
  const bool isWanted = !account.cloudDirty.empty() || CurrentPlayer::Get().isUnsaved;
  if (account.stage == Stage::InStep && isWanted && isDue) co_await PushAsync(*work);
}

// Lets the next step ask again whether the account is linked, and whose progress counts.
void AskAgain() {
  Account& account = Now().account;
  account.linkedCheckedAt.reset();
  account.restorePause = {};
  if (account.stage == Stage::LeftOpen) account.stage = Stage::Apart;
}

SharedTask<bool> PushLinkedAsync() {
  // Uploads nothing, since the player has not decided yet which progress counts. The local progress stays on this
  // device, and the account's stays in the account. The game asks again at the next sign-in.
  if (Now().account.stage == Stage::LeftOpen) co_return true;
  AskAgain();
  const std::optional<CloudSaveWork> work = Begin();
  if (!work) co_return false;
  if (!co_await IsLinkedAsync()) co_return co_await NakamaGate::IsSurelyUnlinkedAsync();
  if (Now().account.stage != Stage::InStep || PendingLocalReset::IsPending()) co_return false;
  WantAllUploaded();
  co_return co_await PushAsync(*work);
}

SharedTask<bool> PushEverythingAsync() {
  const auto pushing = co_await Settled(PushLinkedAsync());
  Now().isBusy = false;
  if (pushing.HasSucceeded()) co_return pushing.Result();
  LogError("[CloudSave] {}", Describe(pushing.Failure()));
  co_return false;
}

SharedTask<> TickAsync(bool flushNow) {
  const auto step = co_await Settled(StepAsync(flushNow));
  Now().isBusy = false;
  if (step.HasFailed()) LogError("[CloudSave] {}", Describe(step.Failure()));
  if (std::exchange(Now().isFlushWanted, false)) CloudSaveSync::Tick(true);
}
}  // namespace

void CloudSaveSync::AutoStart() {
  static Subscription saved, finished;
  SaveData::Saved.Remove(saved);
  sdk::MorvikTevla::UnSubscribeOnInitFinishedEvent(finished);
  const std::optional<bool> logged = Now().loggedEnabled;  // this setting is already in the log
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
  // Begins right after the first sign-in, so that progress from other devices is here before the player starts a level.
  Now().api->OnAuthenticationCompleted().Add("CloudSaveSync", [](const std::string&, bool) {
    if (!Now().account.linkedCheckedAt) Tick(false);
  });
  if (CloudSaveSyncHost::Instance()) return;
  GameObject& host = Scenes::Active().AddObject("CloudSaveSync");
  host.KeepBetweenScenes();
  host.Add<CloudSaveSyncHost>();
}

bool CloudSaveSync::IsRestored() { return Now().account.stage == Stage::InStep; }
CloudSaveSync::Upload CloudSaveSync::FirstUpload() {
  if (!IsActive() || !CurrentPlayer::Get().isUnsaved) return Upload::Arrived;
  const Account& account = Now().account;
  const bool isSlow = Clock::ForegroundTime() > account.signedInAt + FirstUploadSeconds;
  return isSlow || account.hasPushFailed || account.stage == Stage::LeftOpen ? Upload::Late : Upload::Awaited;
}
bool CloudSaveSync::IsActive() { return Settings().enabled && Now().api; }

void CloudSaveSync::Tick(bool flushNow) {
  if (!Now().api || (PendingLocalReset::IsPending() && !Now().isPlayerAwaited)) return;
  CloudWallet::NotePhone(CloudSaveWork().WalletSide().Device);
  if (std::exchange(Now().isBusy, true)) {
    Now().isFlushWanted |= flushNow;
    return;
  }
  sdk::Forget(TickAsync(flushNow));
}

void CloudSaveSync::OnAccountLinked(bool switched) {
  AskAgain();
  Now().account.hasPushFailed = false;
  Now().account.signedInAt = Clock::ForegroundTime();
  CurrentPlayer::NoteSignIn();
  NakamaGate::SetLinked(true);
  DevicePlayers::ForgetRequest();
  const auto identity = Services::TryGet<sdk::IIdentityService>();
  const std::string login = server::IAccountService::LoginOf(identity ? identity->GetCachedUserId() : "");
  using enum ProgressPlan;
  const DevicePlayer::Choice choice = CurrentPlayer::Get().choice;
  const ProgressPlan chosen = choice.account == AccountId() ? choice.plan : None;
  const ProgressArrival arrival{
      .account = AccountId(), .login = login, .hasProgress = switched, .isOther = switched, .isSigningIn = true};
  if (switched) {
    BeginAccount({});
    if (chosen != Merge) CurrentPlayer::Choose(Replace, AccountId(), login);
  } else if (chosen == TakeAlong && choice.login == login) {
    CurrentPlayer::TakeAlong();
  } else {
    if (CurrentPlayer::Get().IsGuestAgain()) CurrentPlayer::BecomeGuest();
    const bool isUnclear = arrival.MayTakeAlong(arrival.Here());  // CloudSaveRestore asks, even after a restart
    if (chosen != Keep) CurrentPlayer::Choose(isUnclear ? Ask : Merge, AccountId(), isUnclear ? login : "");
  }
  const DevicePlayer player = CurrentPlayer::Get();
  const ProgressPlan plan = arrival.Decide();
  // A guest plays on until the account's progress is here. Another person's progress is left at once.
  const bool isLeftNow = !switched || player.IsNot(AccountId(), login);
  if (isLeftNow && plan == ChangePlayer) {
    DevicePlayers::RequestChange(arrival.NextPlayer());
    Now().isPlayerAwaited = true;
    if (!switched) BeginWithoutProgress();  // the account has no progress
  } else if (!switched && plan != Ask) {
    CurrentPlayer::NoteLogin(login);
  }
  Tick(true);
}

void CloudSaveSync::BeginWithoutProgress() {
  if (!Now().isPlayerAwaited || GameReboot::WouldInterrupt()) return;
  Now().isPlayerAwaited = false;
  GameReboot::Run(RestartReason::ProgressRestored);
}

void CloudSaveSync::OnSignedOut() {
  Forget();
  CurrentPlayer::NoteSignOut();
}

void CloudSaveSync::Forget() {
  BeginAccount({.linkedCheckedAt = base::Uptime()});  // the account of a guest, which is not linked as far as is known
  CurrentPlayer::ForgetChoice();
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
