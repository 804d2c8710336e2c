#include "game/accounts/cloud/ProgressArrival.h"

#include "game/save/ProgressChoice.h"
#include "game/save/SaveData.h"

namespace game {
using Outcome = ProgressArrival::Outcome;
using Player = DevicePlayers::Player;

Outcome ProgressArrival::Decide() const {
  const Player here = DevicePlayers::Current();
  const bool choseAccount = ProgressChoice::IsAccount(account), choseDevice = ProgressChoice::IsDevice(account);
  if (here.account == account) return choseAccount ? Outcome::Replace : Outcome::Merge;

  const bool isWaitedFor = DevicePlayers::FindWaiting(login, account).has_value(), isFresh = SaveData::IsFresh();
  const Outcome unlessSame = isOther && !isFresh ? Outcome::Ask : Outcome::Merge;
  if (here.IsKnownAs(login)) {  // the player's account has become another one
    if (choseDevice) return Outcome::Merge;
    return choseAccount ? Outcome::Replace : unlessSame;
  }
  if (here.IsNot(login)) {
    if (isWaitedFor) return Outcome::ChangePlayer;
    if (choseDevice) return DevicePlayers::WaitingGuest() ? Outcome::ChangePlayer : Outcome::LeaveCopy;
    if (choseAccount && hasProgress) return Outcome::ChangePlayer;
    return choseAccount || !isOther ? Outcome::LeaveCopy : Outcome::Ask;
  }
  // A guest plays here, or nobody knows the login.
  if (isWaitedFor && (isFresh || choseAccount)) return Outcome::ChangePlayer;
  if (choseAccount && hasProgress && !isFresh) return Outcome::ChangePlayer;
  const bool isDoubtful = here.isGuest || !here.account.empty();
  return isDoubtful && !choseAccount && !choseDevice ? unlessSame : Outcome::Merge;
}

Player ProgressArrival::NextPlayer() const {
  std::optional<Player> next = DevicePlayers::FindWaiting(login, account);
  if (!next && ProgressChoice::IsDevice(account)) next = DevicePlayers::WaitingGuest();
  if (!next) next = DevicePlayers::New();
  next->login = login;
  next->isGuest = false;
  return *next;
}

}  // namespace game
