#include "game/save/players/CurrentPlayer.h"

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/SaveData.h"
#include "game/save/merging/CloudSyncState.h"
#include "game/save/players/DevicePlayers.h"
#include "game/save/sections/WalletData.h"
#include "sdk/core/Uuid.h"

namespace game {
using engine::Preferences;
using SignIn = DevicePlayer::SignIn;
using Origin = DevicePlayer::Origin;

static bool isChoiceOfThisRun = false;

static int HighestLevel() { return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL); }
static std::string WhatIsHere() {
  const WalletData& wallet = SaveData::Wallet();
  return base::Format("level {}, {} coins, {} gems", HighestLevel(), wallet.Coins(), wallet.Gems());
}

DevicePlayer CurrentPlayer::Get() { return DevicePlayers::Current(); }

template <class F>
static void Change(const F& change) {
  const DevicePlayer before = CurrentPlayer::Get();
  DevicePlayer after = before;
  change(after);
  if (base::ToJson(after) != base::ToJson(before)) DevicePlayers::SetCurrent(after);
}

// ---- what happens to the player ----

void CurrentPlayer::NoteSignIn() {
  Change([](DevicePlayer& player) { player.hasTriedToSignIn = player.isUnsaved = true; });
}
void CurrentPlayer::NoteNoLogin() {
  Change([](DevicePlayer& player) {
    if (player.signIn == SignIn::Unknown && player.account.empty()) player.signIn = SignIn::Guest;
  });
}
void CurrentPlayer::NoteOtherAccount() {
  Change([](DevicePlayer& player) {
    if (player.signIn != SignIn::Unknown || !player.account.empty()) return;
    player.signIn = SignIn::Guest;
    player.hasTriedToSignIn = true;  // as far as is known
  });
}

// A guest may be another person than the account's player.
static void BeTakenOver(DevicePlayer& player) {
  if (!player.HasNoAccount() || SaveData::IsFresh()) return;
  player.origin = Origin::Guest;
  player.joinedAtLevel = HighestLevel();
}
void CurrentPlayer::NoteLogin(const std::string& login) {
  Change([&](DevicePlayer& player) {
    BeTakenOver(player);
    if (!login.empty()) player.login = login;
  });
}
void CurrentPlayer::NoteInStep(const std::string& account, const std::string& login, const std::string& progressId,
                               Before before) {
  Change([&](DevicePlayer& player) {
    if (before == Before::NoProgress) BeTakenOver(player);
    if (before == Before::OtherProgress && player.account.empty()) player.origin = Origin::DoubtfulGuest;
    player.account = account;
    if (!progressId.empty()) player.progressId = progressId;
    if (!login.empty()) player.login = login;
    player.signIn = SignIn::SignedIn;
    player.choice = {};
  });
}
void CurrentPlayer::NoteSaved(bool isSaved) {
  Change([&](DevicePlayer& player) { player.isUnsaved = !isSaved; });
}
void CurrentPlayer::NoteSignOut() {
  Change([](DevicePlayer& player) {
    if (!player.account.empty()) {
      player.signIn = SignIn::SignedOut;
      player.hasTriedToSignIn = false;
    }
    const bool hasWon = DevicePlayers::HasWonWithAccount(player);
    if (player.IsDoubtful() && hasWon) player.origin = Origin::Guest;
    player.hasLeftAtOnce = player.MayBeGuests() && !hasWon;
  });
}
void CurrentPlayer::NoteOtherName() {
  const DevicePlayer player = Get();
  const bool isSigningIn = player.choice.plan != ProgressPlan::None;
  if (player.signIn == SignIn::SignedOut && !isSigningIn) BecomeGuest();
}
void CurrentPlayer::NoteEndedAccount() {
  Change([](DevicePlayer& player) {
    if (player.signIn == SignIn::SignedOut) return;
    player.login.clear();
    player.signIn = SignIn::SignedOut;
    if (player.origin == Origin::Own) player.origin = Origin::Guest;
  });
}
static DevicePlayer AsGuest(const DevicePlayer& player) {
  return {.number = player.number,
          .signIn = SignIn::Guest,
          .hasTriedToSignIn = player.hasTriedToSignIn,
          .isUnsaved = player.isUnsaved,
          .choice = player.choice,
          .starts = player.starts};
}
void CurrentPlayer::BecomeGuest() {
  DevicePlayers::StayResident();
  Change([](DevicePlayer& player) { player = AsGuest(player); });
}
void CurrentPlayer::TakeAlong() {
  const DevicePlayer before = Get();
  DevicePlayer guest = AsGuest(before);
  guest.choice.plan = ProgressPlan::Keep;
  guest.joinedAtLevel = HighestLevel();
  SaveData::FlushLocal(true);
  if (before.IsGuestAgain()) {  // the former login does not belong to this progress
    DevicePlayers::StayResident();
    DevicePlayers::SetCurrent(guest);
  } else {
    DevicePlayers::LeaveCopy(guest);
  }
  CloudSyncState::NoteKept(guest.choice.account);  // only now: the copy's wallet is still in step with its own account
}

// ---- which progress counts ----

void CurrentPlayer::Choose(ProgressPlan plan, const std::string& account, const std::string& login,
                           const std::string& replacedId) {
  isChoiceOfThisRun = true;
  const bool keeps = plan == ProgressPlan::Keep;
  if (keeps) CloudSyncState::NoteKept(account);
  Change([&](DevicePlayer& player) {
    if (keeps) player.joinedAtLevel = HighestLevel();
    const bool isUploaded = keeps || plan == ProgressPlan::TakeAlong;
    player.choice = {plan, account, login, WhatIsHere(), replacedId, isUploaded ? sdk::NewUuid() : ""};
  });
}
void CurrentPlayer::ForgetChoice() {
  Change([](DevicePlayer& player) { player.choice = {}; });
}
void CurrentPlayer::ResetStatics() { isChoiceOfThisRun = false; }

ProgressPlan CurrentPlayer::Chosen(const std::string& account, const std::string& login, const std::string& idThere) {
  const DevicePlayer player = Get();
  const DevicePlayer::Choice& choice = player.choice;
  const bool isOf = choice.account == account || (!choice.login.empty() && choice.login == login);
  if (!isOf && !(isChoiceOfThisRun && choice.account.empty())) return ProgressPlan::None;
  const bool isKnownThere = idThere == choice.replacedId || idThere == choice.newId || idThere == NoProgress;
  const bool keeps = choice.plan == ProgressPlan::Keep || choice.plan == ProgressPlan::TakeAlong;
  const bool isOutdated = keeps && !isKnownThere;
  // A guest's progress is not replaced, but waits: this holds whatever was won since.
  const bool isOld = choice.plan == ProgressPlan::Replace && !isChoiceOfThisRun && choice.given != WhatIsHere() &&
                     player.HasUsed(account, login);
  return isOutdated || isOld ? ProgressPlan::Ask : choice.plan;
}

}  // namespace game
