#include "game/accounts/linkanddelete/AccountMergePrompt.h"

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/CloudObjects.h"
#include "game/accounts/cloudsave/ProgressArrival.h"
#include "game/accounts/linkanddelete/GameAccountConflictResolver.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/save/PrefsDates.h"
#include "game/save/SaveData.h"
#include "game/save/merging/CloudWallet.h"
#include "game/save/sections/ProgressData.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/IIdentityService.h"
#include "server/accounts/IAccountService.h"
#include "server/storage/StorageModule.h"

namespace game {
using server::AccountConflictChoice;
using server::AccountConflictIncomingPreview;
using server::IStorageService;
using server::StorageType;
using Objects = IStorageService::Objects;

static const MainThread* home = nullptr;  // the thread of preferences, save and popups

void AccountMergePrompt::Register() {
  home = MainThread::Current();
  const auto prompt = std::make_shared<AccountMergePrompt>();
  AccountsBootstrap::RegisterMergePrompt(prompt);
  server::AccountConflictResolverRegistry::Register(std::make_shared<GameAccountConflictResolver>(prompt));
}

// The player may have closed the profile and begun a run, where a thumb would hit an answer by accident. While the
// profile is open, even in a level, the player expects the question.
SharedTask<> AccountMergePrompt::AwaitHome(CancellationToken token) {
  const auto isBusy = [] {
    const Ref<SceneLoader> flow = SceneLoader::Instance();
    const Ref<PopupManager> popups = PopupManager::Instance();
    const std::shared_ptr<PopupHandle> top = popups ? popups->Top() : nullptr;
    const bool isClosing = top && top->State == PopupState::Closing;  // a new popup would close with it
    // A manager that is switched off is not waited for: it never opens a popup.
    const bool isSuspended = popups && popups->IsAwake() && popups->IsSuspended();
    const bool isAway = flow && flow->IsAway() && !GamePopupRequests::IsOpen(GamePopupRequests::PlayerProfile);
    return isAway || isSuspended || isClosing;
  };
  while (isBusy()) {
    co_await Yield();
    token.ThrowIfCancelled();
  }
}

int AccountMergePrompt::CurrentLevel() { return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) + 1; }

SharedTask<AccountConflictChoice> AccountMergePrompt::ChooseAsync(server::AccountConflict conflict,
                                                                  CancellationToken token) {
  if (!home || home == MainThread::Current()) return ChooseHereAsync(std::move(conflict), std::move(token));
  const SharedCompletion<AccountConflictChoice> answer;
  MainThread::Post([answer, conflict, token] {
    const auto choosing = ChooseHereAsync(conflict, token);
    choosing.WhenEnded([answer, choosing] { answer.TryEndAs(choosing); });
  });
  return answer.Task();
}

SharedTask<AccountConflictChoice> AccountMergePrompt::ChooseHereAsync(server::AccountConflict conflict,
                                                                      CancellationToken token) {
  token.ThrowIfCancelled();
  const std::string currentUserId = conflict.Current.UserId;
  const IncomingSave incoming = co_await ReadIncomingAsync(std::move(conflict), token);
  ProgressArrival arrival{.account = incoming.Account,
                          .login = incoming.Login,
                          .progressId = incoming.ProgressId,
                          .hasProgress = incoming.HasData,
                          .isKnown = incoming.Known,
                          .isSigningIn = true};
  using enum ProgressPlan;
  if (incoming.Known && !incoming.HasData) {
    LogInfo("[Accounts] merge: the incoming account has no save, keeping the current account");
    // The account's player may be another person, whose own phone has not uploaded anything yet. A guest's progress is
    // kept apart, as after the answer "this device". See DevicePlayer::Origin.
    const bool isGuests = CurrentPlayer::Get().HasNoAccount() && !SaveData::IsFresh();
    if (isGuests && arrival.Decide() == Merge)
      CurrentPlayer::Choose(Keep, currentUserId, "", CurrentPlayer::NoProgress);
    co_return AccountConflictChoice::KeepCurrentAccount;
  }
  co_await AwaitHome(token);
  SaveData::FlushSoon(true);  // progress since the start counts, too
  if (incoming.Known && SaveData::IsFresh()) {
    LogInfo("[Accounts] merge: this device is fresh, switching to the incoming account");
    co_return AccountConflictChoice::SwitchToIncomingAccount;
  }
  arrival.isOther = !incoming.IsSameHere();
  ProgressHere here = arrival.Here();
  here.chosen = None;  // an earlier answer does not count for a new sign-in
  const ProgressPlan plan = arrival.Decide(here);
  if (plan == ChangePlayer) {
    LogInfo(
        "[Accounts] merge: the progress on this device is kept for another player, switching to the incoming account");
    CurrentPlayer::Choose(Replace, incoming.Account, incoming.Login);
    co_return AccountConflictChoice::SwitchToIncomingAccount;
  }
  if (plan == Merge) {
    LogInfo("[Accounts] merge: the incoming account has the same progress, switching to it");
    CurrentPlayer::Choose(Merge, incoming.Account);
    co_return AccountConflictChoice::SwitchToIncomingAccount;
  }
  const AccountConflictChoice choice = co_await ShowPopupAsync({.CurrentLevel = CurrentLevel(),
                                                                .IncomingLevel = incoming.Level,
                                                                .IncomingLastPlayed = incoming.LastPlayed,
                                                                .DeletesCurrent = arrival.DeletesCurrent(here),
                                                                .DeletesIncoming = true},
                                                               token);
  // Stored here, since the cloud save may see the new account before the caller knows how the merge has ended.
  if (choice == AccountConflictChoice::KeepCurrentAccount) {
    arrival.MayTakeAlong(here) ? CurrentPlayer::Choose(TakeAlong, currentUserId, incoming.Login)
                               : CurrentPlayer::Choose(Keep, currentUserId);
  }
  if (choice == AccountConflictChoice::SwitchToIncomingAccount)
    CurrentPlayer::Choose(Replace, incoming.Account, incoming.Login);
  co_return choice;
}

// ---- the other account's save ----

// Returns nothing if the server's answer lacks one of the objects. Sets the account of `save` as soon as it is known.
static SharedTask<std::optional<Objects>> ReadObjectsAsync(std::shared_ptr<IStorageService> storage,
                                                           server::AccountConflict conflict,
                                                           std::shared_ptr<IncomingSave> save,
                                                           CancellationToken token) {
  const AccountConflictIncomingPreview preview = co_await conflict.PreviewIncomingAsync(token);
  save->Account = preview.UserId;
  if (preview.SessionToken.empty()) {
    LogWarning("[Accounts] merge: the incoming preview returned no session, cannot read the incoming save");
    co_return std::nullopt;
  }
  const StorageType types[] = {StorageType::Of<ProgressCloudObject>(), StorageType::Of<WalletCloudObject>(),
                               StorageType::Of<VortelCloudProgress>()};
  std::map<StorageType, SharedTask<Objects>> reads;  // all at once, since the player waits
  for (const StorageType type : types) {
    reads[type] = storage->GetRemoteObjectsAsync(preview.SessionToken, {type}, false, token);
  }
  Objects all;
  for (const StorageType type : types) {
    const auto reading = co_await Settled(reads[type]);
    if (As<FileNotFound>(reading.Failure())) continue;
    const Objects read = reading.Result();
    const auto found = read.find(type);
    if (found == read.end() || !found->second) {
      LogWarning("[Accounts] merge: the read of {} returned nothing, treating the incoming save as unknown",
                 type.Name());
      co_return std::nullopt;
    }
    all.insert(*found);
  }
  co_return all;
}

SharedTask<IncomingSave> AccountMergePrompt::ReadIncomingAsync(server::AccountConflict conflict,
                                                               CancellationToken token) {
  const auto storage = server::StorageModule::TryGetApi();
  if (!storage) {
    LogWarning("[Accounts] merge: storage is not available, cannot read the incoming save");
    co_return IncomingSave();
  }
  const CancellationSource limit({token});
  limit.CancelAfter(PreviewTimeoutSeconds * 1000);
  const auto save = std::make_shared<IncomingSave>();
  const auto identity = sdk::MorvikTevlaServices::TryGet<sdk::IIdentityService>();
  save->Login = server::IAccountService::LoginOf(identity ? identity->GetCachedUserId() : "");
  const auto reading = co_await Settled(
      UnlessCancelled(ReadObjectsAsync(storage, std::move(conflict), save, limit.Token()), limit.Token()));
  if (reading.HasSucceeded() && reading.Result()) {
    IncomingSave read = IncomingSave::Parse(*reading.Result());
    read.Account = save->Account;
    read.Login = save->Login;
    co_return read;
  }
  if (reading.HasSucceeded()) co_return *save;
  token.ThrowIfCancelled();
  if (reading.WasCancelled()) {
    LogWarning("[Accounts] merge: reading the incoming save timed out after {}s", PreviewTimeoutSeconds);
  } else {
    LogWarning("[Accounts] merge: could not read the incoming save: {}: {}", TypeNameOf(reading.Failure()),
               MessageOf(reading.Failure()));
  }
  co_return *save;
}

template <class T>
static std::shared_ptr<T> Find(const Objects& objects) {
  const auto found = objects.find(StorageType::Of<T>());
  return found == objects.end() ? nullptr : std::static_pointer_cast<T>(found->second);
}

bool IncomingSave::IsSameHere() const {
  const auto isSame = [](const SaveDataBase& here, const std::shared_ptr<const SaveDataBase>& there) {
    return there ? here.ContentEquals(there.get()) : here.IsEmpty();  // an untouched wallet is never uploaded
  };
  return Known && isSame(SaveData::Progress(), Progress) && isSame(SaveData::Wallet(), Wallet);
}

IncomingSave IncomingSave::Parse(const Objects& objects) {
  IncomingSave save{.Known = true};
  int highest = -1;
  const auto played = [&save](std::int64_t seconds) {
    if (seconds > 0 && PrefsDates::IsMoment(seconds) && !save.LastPlayed)
      save.LastPlayed = Date::FromUnixSeconds(seconds);
  };
  if (const auto cloud = Find<ProgressCloudObject>(objects); cloud && !cloud->Json.empty()) {
    const auto progress = std::make_shared<ProgressData>();
    bool isWhole = true;
    // What can be read of a damaged save counts. If that is nothing, the save counts as unknown, not as empty: it may
    // be worth a lot.
    if (!progress->ReadJson(cloud->Json, &isWhole) || (!isWhole && progress->IsEmpty())) {
      LogWarning("[Accounts] merge: could not read the incoming save: InvalidData: the progress is damaged");
      return {};
    }
    if (!progress->IsEmpty()) {
      highest = progress->MaxLevel;
      save.HasData = true;
    }
    save.Progress = progress;
    played(cloud->UpdatedAt);
  }
  if (const auto wallet = Find<WalletCloudObject>(objects); wallet && !wallet->Json.empty()) {
    save.HasData = true;
    played(wallet->UpdatedAt);
    const auto balances = std::make_shared<CloudWallet>();
    if (balances->ReadJson(wallet->Json)) {
      save.Wallet = balances;
      save.ProgressId = balances->ProgressId();
    }
  }
  const auto legacy = Find<VortelCloudProgress>(objects);
  if (legacy && (legacy->MaxLevel > 0 || legacy->BestScore > 0 || legacy->Coins > 0 || legacy->Gems > 0)) {
    highest = std::max(highest, std::min(legacy->MaxLevel, ProgressData::LastLevel));
    save.HasData = true;
  }
  save.Level = highest + 1;
  return save;
}

// ---- the player's choice ----

SharedTask<AccountConflictChoice> AccountMergePrompt::ShowPopupAsync(AccountMergePopupData data,
                                                                     CancellationToken token) {
  const std::shared_ptr<PopupHandle> popup = GamePopupRequests::Push(PopupId, data);
  if (!popup) {
    LogError("[Accounts] merge: no popup manager to show the merge popup, aborting the merge");
    co_return AccountConflictChoice::Abort;
  }
  if (popup->IsCompleted()) {
    LogError("[Accounts] merge: the merge popup did not open ({} {}), aborting the merge",
             NameOf(popup->Completion.value_or(PopupCompletion::Failed)), popup->Error);
    co_return AccountConflictChoice::Abort;
  }
  const SharedCompletion<AccountConflictChoice> answer;
  popup->Completed.Add([answer](PopupHandle& closed) {
    const auto* choice = std::any_cast<AccountConflictChoice>(&closed.Result);
    answer.TrySucceed(choice ? *choice : AccountConflictChoice::Abort);
  });
  answer.CancelWith(token, [popup] { MainThread::Post([popup] { popup->Cancel(); }); });
  const AccountConflictChoice choice = co_await answer.Task();
  const bool keeps = choice == AccountConflictChoice::KeepCurrentAccount;
  const char* chosen = choice == AccountConflictChoice::Abort ? "neither" : keeps ? "this device" : "the account";
  LogInfo("[Accounts] merge: level {} on this device, level {} in the account, the player chose {}", data.CurrentLevel,
          data.IncomingLevel, chosen);
  co_return choice;
}

}  // namespace game
