#include "game/accounts/cloudsave/ProgressArrival.h"

#include "game/save/SaveData.h"
#include "game/save/players/DevicePlayers.h"

namespace game {
using enum ProgressPlan;

bool ProgressArrival::IsProgressOf(const DevicePlayer& player) const {
  // Earlier releases write no progress id.
  return !account.empty() && player.account == account && (progressId.empty() || player.progressId == progressId);
}

ProgressHere ProgressArrival::Here() const {
  const std::optional<DevicePlayer> waiting = DevicePlayers::FindWaiting(login, account);
  const bool hasAny = hasProgress || !progressId.empty();
  return {.player = CurrentPlayer::Get(),
          .waiting = waiting,
          .hasWaitingWon = waiting && DevicePlayers::HasWonWithAccount(*waiting),
          .isWaitingNew = waiting && DevicePlayers::HighestLevel(*waiting) < 1,
          .chosen = CurrentPlayer::Chosen(account, login, hasAny ? progressId : CurrentPlayer::NoProgress),
          .isFresh = SaveData::IsFresh()};
}

bool ProgressArrival::MayTakeAlong(const ProgressHere& here) const {
  const DevicePlayer& player = here.player;
  // The server may have linked the login without an answer.
  const bool mayBeLinked = player.hasTriedToSignIn && !hasProgress;
  const bool isMeant = isSigningIn || isLoginOfPhone || here.chosen == Ask || mayBeLinked;
  const bool isUnused = !here.waiting || here.isWaitingNew;
  const bool isSame = hasProgress && !isOther;
  return player.signIn == DevicePlayer::SignIn::SignedOut && player.IsNot(account, login) && isMeant && isUnused &&
         !isSame && !here.isFresh;
}

// The table in `docs/players.md`, line by line.
ProgressPlan ProgressArrival::Decide(const ProgressHere& here) const {
  const DevicePlayer& player = here.player;
  if (player.HasNeverSignedIn() && !isLoginOfPhone && !isSigningIn) return Leave;
  if (player.IsNot(account, login)) {
    if (here.chosen == TakeAlong) return TakeAlong;
    if ((here.chosen == None || here.chosen == Ask) && MayTakeAlong(here)) return Ask;
    // Asks if nothing shows that the player means this account: the server may have led the device there by itself.
    const bool isMeant = isSigningIn || isLoginOfPhone || here.waiting || here.chosen != None;
    return isMeant || !isOther ? ChangePlayer : Ask;
  }
  if (here.chosen == Keep || here.chosen == TakeAlong) return Keep;

  const bool isOwn = player.HasUsed(account, login), canAsk = isSigningIn && isOther;
  // A guest who has chosen the account before, and has won nothing with it, may have chosen it by mistake.
  if (!isOwn && here.waiting && (here.hasWaitingWon || !canAsk)) return ChangePlayer;
  if (!isKnown) return Ask;

  const bool choseAccount = here.chosen == Replace;
  // Merges a progress that is never replaced, even if the player was asked: the server may have been too slow to show
  // that both are states of the same progress.
  const bool isSame = IsProgressOf(player) && (!choseAccount || player.MayBeGuests());
  if (isSame && !(canAsk && player.IsDoubtful())) return Merge;
  if (here.isFresh && hasProgress && (!isOwn || choseAccount)) return Replace;
  if (choseAccount && hasProgress && (!isOwn || player.MayBeGuests())) return ChangePlayer;
  if (choseAccount) return isOwn ? Replace : Merge;
  const bool isFirstAccount = player.account.empty() && !player.IsGuest() && !isSigningIn && here.chosen != Ask;
  return !isOther || here.isFresh || isFirstAccount || here.chosen == Merge ? Merge : Ask;
}

bool ProgressArrival::DeletesCurrent(ProgressHere here) const {
  here.chosen = Replace;
  return Decide(here) == Replace;
}

DevicePlayer ProgressArrival::NextPlayer() const {
  std::optional<DevicePlayer> next = DevicePlayers::FindWaiting(login, account);
  const DevicePlayer::Choice choice = CurrentPlayer::Get().choice;
  if (!next && choice.account == account && (choice.plan == Merge || choice.plan == Keep))
    next = DevicePlayers::WaitingGuest();
  if (!next) next = DevicePlayers::New();
  next->login = login;
  next->signIn = DevicePlayer::SignIn::Unknown;
  return *next;
}

}  // namespace game
