#include "game/accounts/cloud/ProgressArrival.h"

#include "game/save/ProgressChoice.h"
#include "game/save/SaveData.h"

namespace game {
using Outcome = ProgressArrival::Outcome;
using Player = DevicePlayers::Player;

bool ProgressArrival::IsProgressOf(const Player& player) const {
  // Earlier releases write no progress id.
  return !account.empty() && player.account == account && (progressId.empty() || player.progressId == progressId);
}

Outcome ProgressArrival::Decide() const {
  const Player here = DevicePlayers::Current();
  if (here.IsNot(login)) {  // another player comes; the present one gets the device back after that player's sign-out
    const bool isMeant =
        isLoginOfPhone || DevicePlayers::FindWaiting(login, account) || ProgressChoice::WasAnswered(account, login);
    // Asks, since the server may have led the device to this account by itself.
    return isMeant || !isOther ? Outcome::ChangePlayer : Outcome::Ask;
  }
  const bool choseAccount = ProgressChoice::IsAccount(account, login);
  if (!ProgressChoice::NewProgressId(account, progressId).empty()) return Outcome::Keep;
  // Merges a progress that is never replaced, even if the player was asked: the server may have been too slow to show
  // that both are states of the same progress.
  if (IsProgressOf(here) && (!choseAccount || here.wasGuest)) return Outcome::Merge;

  const bool isFresh = SaveData::IsFresh(), isOwn = here.account == account || here.IsKnownAs(login);
  if (!isOwn) {
    const bool isWaitedFor = DevicePlayers::FindWaiting(login, account).has_value();
    // The player's answer still counts if the player has won something since: the game may have ended before the
    // account came.
    const bool isWanted =
        choseAccount || (ProgressChoice::WasAnswered(account, login) && !ProgressChoice::IsDevice(account));
    if (isWaitedFor || (isWanted && hasProgress && !isFresh)) return Outcome::ChangePlayer;
    if (isFresh && hasProgress) return Outcome::Replace;  // a name that was typed here must not rename the account
    if (isWanted || isFresh) return Outcome::Merge;
  }
  if (choseAccount) return here.MayBeGuests() && hasProgress && !isFresh ? Outcome::ChangePlayer : Outcome::Replace;
  const bool isDoubtful = here.isGuest || !here.account.empty();
  return isDoubtful && isOther && !isFresh && !ProgressChoice::IsJoined(account) ? Outcome::Ask : Outcome::Merge;
}

Player ProgressArrival::NextPlayer() const {
  std::optional<Player> next = DevicePlayers::FindWaiting(login, account);
  if (!next && ProgressChoice::IsDevice(account)) next = DevicePlayers::WaitingGuest();
  if (!next) next = DevicePlayers::New();
  next->login = login;
  next->isGuest = next->isSignedOut = false;
  return *next;
}

}  // namespace game
