#include "game/accounts/cloud/ProgressArrival.h"

#include "game/common/save/ProgressChoice.h"
#include "game/common/save/SaveData.h"

namespace game {
using Outcome = ProgressArrival::Outcome;

bool ProgressArrival::IsProgressOf(const DevicePlayer& player) const {
  // Earlier releases write no progress id.
  return !account.empty() && player.account == account && (progressId.empty() || player.progressId == progressId);
}

Outcome ProgressArrival::Decide() const {
  const DevicePlayer here = DevicePlayers::Current();
  const bool isWaitedFor = DevicePlayers::FindWaiting(login, account).has_value();
  const bool wasAnswered = ProgressChoice::WasAnswered(account, login);
  if (here.IsNot(account, login)) {
    // Asks if nothing shows that the player means this account: the server may have led the device there by itself.
    const bool isMeant = isLoginOfPhone || isWaitedFor || wasAnswered;
    return isMeant || !isOther ? Outcome::ChangePlayer : Outcome::Ask;
  }
  if (!ProgressChoice::NewProgressId(account, progressId).empty()) return Outcome::Keep;
  // Merges a progress that is never replaced, even if the player was asked: the server may have been too slow to show
  // that both are states of the same progress.
  const bool choseAccount = ProgressChoice::IsAccount(account, login);
  if (IsProgressOf(here) && (!choseAccount || here.MayBeGuests())) return Outcome::Merge;

  const bool isFresh = SaveData::IsFresh(), isOwn = here.HasUsed(account, login);
  if (isOwn && choseAccount) {
    return here.MayBeGuests() && hasProgress && !isFresh ? Outcome::ChangePlayer : Outcome::Replace;
  }
  if (!isOwn) {
    if (isWaitedFor) return Outcome::ChangePlayer;
    if (isFresh && hasProgress) return Outcome::Replace;  // a name that was typed here must not rename the account
    // The player's answer still counts if the player has won something since: the game may have ended before the
    // account came.
    if (choseAccount || (wasAnswered && !ProgressChoice::IsDevice(account)))
      return hasProgress ? Outcome::ChangePlayer : Outcome::Merge;
  }
  const bool isFirstAccount = here.account.empty() && !here.IsGuest();
  const bool isClear = !isOther || isFresh || isFirstAccount || ProgressChoice::IsJoined(account);
  return isClear ? Outcome::Merge : Outcome::Ask;
}

DevicePlayer ProgressArrival::NextPlayer() const {
  std::optional<DevicePlayer> next = DevicePlayers::FindWaiting(login, account);
  if (!next && ProgressChoice::IsDevice(account)) next = DevicePlayers::WaitingGuest();
  if (!next) next = DevicePlayers::New();
  next->login = login;
  next->signIn = DevicePlayer::SignIn::Unknown;
  return *next;
}

}  // namespace game
