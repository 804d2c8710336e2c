// Tests whose progress counts when an account's progress comes to a device.
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/cloudsave/ProgressArrival.h"
#include "game/common/Game.h"
#include "game/save/SaveData.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"

namespace game {
namespace {
using Player = DevicePlayer;
using enum ProgressPlan;

TEST(ProgressArrivalTest, DecidesWhoseProgressCounts) {
  const Player guest{.signIn = DevicePlayer::SignIn::Guest, .hasTriedToSignIn = true},
      stranger{.signIn = DevicePlayer::SignIn::Guest}, newcomer, father{.login = "his", .account = "7"},
      unknown{.account = "7"};
  const struct {
    const char* story;
    Player here;
    ProgressPlan chosen;
    std::string account, login;
    bool hasProgress;
    ProgressPlan plan;
  } cases[] = {
      {"a new start with the same account", father, None, "7", "his", true, Merge},
      {"with a second login of this account", father, None, "7", "his Apple account", true, Merge},
      {"he signs in again, and takes the account's", father, Replace, "7", "his", true, Replace},
      {"his account was merged on another phone", father, None, "9", "his", true, Ask},
      {"and he takes the account's", father, Replace, "9", "his", true, Replace},
      {"or keeps what is here", father, Merge, "9", "his", true, Merge},
      {"his daughter signs in on his phone", father, Replace, "8", "hers", true, ChangePlayer},
      {"with a new account", father, Merge, "8", "hers", false, ChangePlayer},
      {"the server has led his phone to a stranger's", father, None, "8", "hers", true, Ask},
      {"a guest takes the account's", guest, Replace, "8", "hers", true, ChangePlayer},
      {"or links a new one", guest, Merge, "8", "hers", false, Merge},
      {"his account was linked on a copy of this phone", guest, None, "8", "hers", true, Ask},
      {"and he has never tried to sign in", stranger, None, "8", "hers", true, Leave},
      {"the first start of an earlier release's player", newcomer, None, "8", "hers", true, Merge},
      {"his login was never known", unknown, Replace, "8", "hers", true, ChangePlayer},
      {"and his account has become another one", unknown, None, "8", "hers", true, Ask},
  };
  for (const auto& [story, here, chosen, account, login, hasProgress, plan] : cases) {
    SCOPED_TRACE(story);
    const ProgressArrival arrival{
        .account = account, .login = login, .hasProgress = hasProgress, .isOther = hasProgress};
    EXPECT_EQ(arrival.Decide({.player = here, .chosen = chosen}), plan);
  }
}

// The new login may be the player's, or that of somebody who has borrowed the phone.
TEST(ProgressArrivalTest, AsksAfterASignOutWhetherTheProgressGoesAlongIntoANewAccount) {
  const Player signedOut{.login = "school", .account = "7", .signIn = Player::SignIn::SignedOut},
      hasTried{.login = "school", .account = "7", .signIn = Player::SignIn::SignedOut, .hasTriedToSignIn = true},
      signedIn{.login = "school", .account = "7", .signIn = Player::SignIn::SignedIn}, former{.login = "new"};
  const ProgressArrival empty{.account = "8", .login = "new", .isSigningIn = true},
      other{.account = "8", .login = "new", .hasProgress = true, .isOther = true, .isSigningIn = true},
      same{.account = "8", .login = "new", .hasProgress = true, .isSigningIn = true},
      own{.account = "7", .login = "school", .hasProgress = true, .isOther = true, .isSigningIn = true},
      afterKill{.account = "8", .login = "new", .isLoginOfPhone = true}, unanswered{.account = "8", .login = "new"},
      elsewhere{.account = "8", .login = "new", .hasProgress = true, .isOther = true};
  const struct {
    const char* story;
    ProgressHere here;
    ProgressArrival arrival;
    ProgressPlan plan;
    bool mayTakeAlong;
  } cases[] = {
      {"a new account", {.player = signedOut}, empty, Ask, true},
      {"another account with progress", {.player = signedOut}, other, Ask, true},
      {"with the same progress", {.player = signedOut}, same, ChangePlayer, false},
      {"the former account", {.player = signedOut}, own, Merge, false},
      {"a player who is signed in", {.player = signedIn}, empty, ChangePlayer, false},
      {"nothing was won here", {.player = signedOut, .isFresh = true}, empty, ChangePlayer, false},
      {"the login's player waits here", {.player = signedOut, .waiting = former}, other, ChangePlayer, false},
      {"and has won nothing", {.player = signedOut, .waiting = former, .isWaitingNew = true}, empty, Ask, true},
      {"the game was killed during the sign-in", {.player = signedOut}, afterKill, Ask, true},
      {"the answer to the sign-in was lost", {.player = hasTried}, unanswered, Ask, true},
      {"during the question", {.player = signedOut, .chosen = Ask}, elsewhere, Ask, true},
      {"after Keep this device", {.player = signedOut, .chosen = TakeAlong}, empty, TakeAlong, false},
      {"after Use the account", {.player = signedOut, .chosen = Replace}, empty, ChangePlayer, true},
      {"the server has led the phone to another account", {.player = signedOut}, elsewhere, Ask, false},
  };
  for (const auto& [story, here, arrival, plan, mayTakeAlong] : cases) {
    SCOPED_TRACE(story);
    EXPECT_EQ(arrival.Decide(here), plan);
    if (here.chosen != TakeAlong) EXPECT_EQ(arrival.MayTakeAlong(here), mayTakeAlong);
  }
}

TEST(ProgressArrivalTest, FindsThePlayersWaitingProgressAfterTheAccountWasMerged) {
  MainThread::Adopt();
  Preferences::DeleteAll();
  SaveData::ResetStatics();
  DevicePlayers::SetCurrent({.login = "his", .account = "7"});
  DevicePlayers::RequestChange({.number = 2, .login = "hers", .account = "8"});
  SaveData::ResetStatics();
  const ProgressArrival arrival{.account = "9",
                                .login = "his",
                                .hasProgress = true,
                                .isOther = true};  // the father's account was merged in the meantime
  EXPECT_EQ(arrival.Decide(), ChangePlayer);
  EXPECT_EQ(arrival.NextPlayer().number, 1);
  EXPECT_EQ(arrival.NextPlayer().account, "7");
}

// A guest's progress has gone into an account, and was then replaced there on another phone.
TEST(ProgressArrivalTest, NeverReplacesProgressThatCameFromAGuest) {
  MainThread::Adopt();
  const Player own{.login = "hers", .account = "8", .progressId = "his"};
  Player replaced = own, filled = own;
  replaced.origin = DevicePlayer::Origin::DoubtfulGuest;  // the account had other progress before
  filled.origin = DevicePlayer::Origin::Guest;            // the account had none
  for (const Player& player : {own, replaced, filled}) {
    Preferences::DeleteAll();
    SaveData::ResetStatics();
    Preferences::Set("currentMaxLevel", 12);
    SaveData::Load();
    DevicePlayers::SetCurrent(player);
    CurrentPlayer::Choose(game::ProgressPlan::Replace, "8");
    EXPECT_EQ(
        (ProgressArrival{.account = "8", .login = "hers", .progressId = "her own", .hasProgress = true, .isOther = true}
             .Decide()),
        player.MayBeGuests() ? ChangePlayer : Replace);
  }
}

// The server has led a guest's phone to the account of a player who has played there before.
TEST(ProgressArrivalTest, ChangesToAWaitingPlayerWithoutAskingTheGuest) {
  MainThread::Adopt();
  Preferences::DeleteAll();
  SaveData::ResetStatics();
  DevicePlayers::SetCurrent({.login = "hers", .account = "8"});
  DevicePlayers::RequestChange({.number = 2, .signIn = DevicePlayer::SignIn::Guest, .hasTriedToSignIn = true});
  SaveData::ResetStatics();
  Preferences::Set("currentMaxLevel", 12);
  SaveData::Load();
  EXPECT_EQ((ProgressArrival{.account = "8", .login = "hers", .progressId = "", .hasProgress = true, .isOther = true}
                 .Decide()),
            ChangePlayer);
}

}  // namespace
}  // namespace game
