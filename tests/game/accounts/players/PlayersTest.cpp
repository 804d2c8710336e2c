// Tests several players on one device. Each start of the game has its own process, as on a phone.
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/MainThread.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/linkanddelete/AccountDeleter.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/save/SaveData.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/WalletData.h"
#include "game/world/state/WorldV3SaveFile.h"
#include "tests/engine/OwnProcess.h"
#include "tests/engine/platform/FailingDisk.h"

namespace game {
namespace {

class PlayersTest : public testing::Test {
 protected:
  // Runs `play` in a new process, and returns its result. A killed start stores nothing at its end.
  std::string Start(const std::function<std::string()>& play, bool isKilled = false) const {
    const auto start = [&] {
      MainThread::Adopt();
      SaveData::ResetStatics();
      SaveData::EnsureLoaded();
      std::string said;
      try {
        said = play();
      } catch (...) {
        said = "it has failed: " + base::Describe(std::current_exception());
      }
      FailingDisk::Work();  // the answer must be written, too
      if (isKilled) return said;
      SaveData::FlushLocal(true);
      Preferences::Save();
      return said;
    };
    return OwnProcess(folder, start).Result();
  }
  std::string Start() const { return Start(WhatIsHere); }

  static void Win(const std::string& who, int level) {
    Preferences::Set("currentMaxLevel", level);
    Preferences::Set("currentLevel", level);
    SaveData::Wallet().SetCoins(100 * level);
    for (const char* key : inNoSection) Preferences::Set(key, who);
    PlayerTurn::Next();
    WorldV3SaveFile::Set("of", "\"" + who + "\"");
    WorldV3SaveFile::CopyToFiles();
  }
  static std::string WhatIsHere() {
    std::string all = Format("level {}, {} coins", SaveData::Progress().MaxLevel, SaveData::Wallet().Coins());
    for (const char* key : inNoSection) all += ", " + Preferences::GetText(key, "none");
    PlayerTurn::Next();
    return all + ", world " + WorldV3SaveFile::Get("of");
  }
  static std::string WhoWaits() {  // returns the preference keys of all waiting players
    std::string all;
    for (const std::string& key : Preferences::Keys()) {
      if (key.starts_with("player ")) all += key + " ";
    }
    return all;
  }
  static constexpr const char* inNoSection[] = {"VM_PLAYER", "PlayerProfile.picture", "LevelTryCount_NORMAL_5"};

  // Does what the cloud save does when a daughter signs in on her father's phone.
  static void BringDaughter() {
    ProgressData progress;
    progress.MaxLevel = progress.CurrentLevel = 30;
    DevicePlayer daughter = DevicePlayers::New();
    daughter.login = "hers";
    PendingLocalReset::RequestPlayer(
        daughter, {.account = "8",
                   .device = "phone",
                   .sections = {{"progress", progress.Json()}, {"wallet", WalletData::FromBalances(4000, 0).Json()}}});
  }
  static void BringFather() { DevicePlayers::RequestChange(*DevicePlayers::FindWaiting("his", "")); }
  void FatherPlays() const {
    Start([] {
      DevicePlayers::SetCurrent({.login = "his", .account = "7"});
      Win("father", 25);
      return "";
    });
  }
  static constexpr const char *fathers = "level 25, 2500 coins, father, father, father, world \"father\"",
                              *daughters = "level 30, 4000 coins, none, none, none, world ";

  const std::string folder = OwnProcess::NewFolder("players");
};

TEST_F(PlayersTest, EachPlayersDataIsRestoredWhenThatPlayerReturns) {
  FatherPlays();
  Start([] {
    Preferences::Set("soundsOn", 0);
    Preferences::Set("identity.installationid", "this phone");
    BringDaughter();
    return "";
  });
  EXPECT_EQ(Start(), daughters);
  Start([] {
    Win("daughter", 31);
    BringFather();
    return "";
  });
  EXPECT_EQ(Start(), fathers);
  EXPECT_EQ(Start([] {
              // The server did not tell the daughter's login.
              DevicePlayers::RequestChange(*DevicePlayers::FindWaiting("", "8"));
              return Format("{} {}", Preferences::GetInt("soundsOn", 1),
                            Preferences::GetText("identity.installationid"));
            }),
            "0 this phone");
  EXPECT_EQ(Start(), "level 31, 3100 coins, daughter, daughter, daughter, world \"daughter\"");
}

TEST_F(PlayersTest, AKillDuringAPlayerChangeNeverMixesData) {
  for (int write = 1; write < 25; ++write) {
    SCOPED_TRACE(write);
    std::filesystem::remove_all(folder);
    FatherPlays();
    Start([write] {
      FailingDisk::lastWrite = write;
      BringDaughter();
      return "";
    });
    Start([write] {
      FailingDisk::lastWrite = write;
      PendingLocalReset::ApplyIfPending();
      SaveData::EnsureLoaded();
      return "";
    });
    const std::string now = Start();
    ASSERT_TRUE(now == fathers || now == daughters) << now;
    if (now == daughters) Start([] { return BringFather(), ""; });
    ASSERT_EQ(Start(), fathers);
  }
}

TEST_F(PlayersTest, AFullDiskDuringAPlayerChangeNeverMixesData) {
  FatherPlays();
  const auto play = [] {
    FailingDisk::isFull = true;
    BringDaughter();
    PendingLocalReset::ApplyIfPending();  // as a start within the program does
    const std::string all = WhatIsHere();
    Win("daughter", 31);
    SaveData::FlushLocal(true);
    Preferences::Save();
    return all;
  };
  EXPECT_EQ(Start(play, true), daughters);
  Start([] { return DevicePlayers::Current().login == "his" ? "" : (BringFather(), ""); });
  EXPECT_EQ(Start(), fathers);
}

// A borrower takes the father's progress along into an account, and changes it there.
TEST_F(PlayersTest, ACopyKeepsEverythingForThePlayerWhoHasSignedOut) {
  const auto takeAlong = [] {
    CurrentPlayer::Choose(ProgressPlan::TakeAlong, "8", "hers");
    CurrentPlayer::TakeAlong();
    return "";
  };
  for (int write = 0; write < 12; ++write) {  // the game is killed at this write, or not at all
    SCOPED_TRACE(write);
    std::filesystem::remove_all(folder);
    FatherPlays();
    Start([] { return CurrentPlayer::NoteSignOut(), ""; });
    Start([&] {
      if (write > 0) FailingDisk::lastWrite = write;
      return takeAlong();
    });
    ASSERT_EQ(Start(), fathers);
    const auto isAlong = [] { return DevicePlayers::Current().HasNoAccount() ? "yes" : "no"; };
    if (Start(isAlong) == "no") {
      ASSERT_GT(write, 0);
      ASSERT_EQ(Start(WhoWaits), "");
      continue;
    }
    Start([] { return Win("borrower", 26), ""; });
    EXPECT_EQ(Start([] {
                CurrentPlayer::NoteLogin("hers");
                return DevicePlayers::RequestResident() ? "is back" : "stays away";
              }),
              "is back");
    ASSERT_EQ(Start(), fathers);
    EXPECT_EQ(Start([] { return DevicePlayers::Current().login; }), "his");
  }
}

// A guest has picked the wrong login, and has signed out at once. So no other player has this progress.
TEST_F(PlayersTest, NoCopyWaitsForALoginThatWasPickedByMistake) {
  Start([] {
    Win("father", 25);
    CurrentPlayer::NoteLogin("wrong");
    CurrentPlayer::NoteInStep("7", "wrong", "", CurrentPlayer::Before::NoProgress);
    CurrentPlayer::NoteSignOut();
    CurrentPlayer::Choose(ProgressPlan::TakeAlong, "8", "right");
    return CurrentPlayer::TakeAlong(), "";
  });
  EXPECT_EQ(Start(), fathers);
  EXPECT_EQ(Start(WhoWaits), "");
}

TEST_F(PlayersTest, AGuestIsRestoredAfterTheOtherPlayerSignsOut) {
  Start([] { return Win("father", 25), ""; });
  Start([] { return BringDaughter(), ""; });
  EXPECT_EQ(Start([] { return DevicePlayers::RequestResident() ? "is back" : "stays away"; }), "is back");
  EXPECT_EQ(Start(), fathers);
  EXPECT_EQ(Start([] { return DevicePlayers::RequestResident() ? "goes" : "stays"; }), "stays");
}

// The guest must not be asked whether to delete the account: the guest's own progress would be erased.
TEST_F(PlayersTest, AnUnfinishedDeletionEndsWhenAnotherPlayerTakesOver) {
  Start([] { return Win("father", 25), ""; });
  Start([] { return BringDaughter(), ""; });
  Start([] {
    Preferences::Set("VTL_AccountDeletion", "8");
    DevicePlayers::RequestResident();
    return "";
  });
  EXPECT_EQ(Start([] { return AccountDeleter::IsRequested() ? "is asked" : "is not asked"; }), "is not asked");
}

// The daughter becomes the resident when an account turns out to belong to another person. Without a login, only a
// sign-out or a deletion can bring the guest back.
TEST_F(PlayersTest, AGuestIsRestoredEvenIfAnotherPlayerHasBecomeTheResident) {
  const auto signOut = [] { return DevicePlayers::RequestResident() ? "somebody returns" : "nobody returns"; };
  for (const bool isDeleted : {false, true}) {
    SCOPED_TRACE(isDeleted);
    std::filesystem::remove_all(folder);
    Start([] { return Win("father", 25), ""; });
    Start([] { return BringDaughter(), ""; });
    Start([] { return DevicePlayers::StayResident(), ""; });
    EXPECT_EQ(Start(), daughters);
    isDeleted ? Start([] { return PendingLocalReset::RequestWipe(), ""; }) : Start(signOut);
    EXPECT_EQ(Start(), fathers);
    Start([] { return BringDaughter(), ""; });
    EXPECT_EQ(Start(signOut), "somebody returns") << "the father is the resident again";
  }
  Start([] { return BringDaughter(), ""; });
  EXPECT_EQ(Start([&] { return CurrentPlayer::BecomeGuest(), signOut(); }), "nobody returns") << "she has no login";
}

// The father may not have this login: perhaps the daughter has signed in and out on his phone, and he plays on. So
// another player who uses the phone for long does not become the resident.
TEST_F(PlayersTest, ASignedOutPlayerStaysTheResident) {
  for (const bool isSignedOut : {false, true}) {
    SCOPED_TRACE(isSignedOut);
    std::filesystem::remove_all(folder);
    Start([isSignedOut] {
      DevicePlayers::SetCurrent({.login = "hers", .account = "8"});
      if (isSignedOut) CurrentPlayer::NoteSignOut();
      return Win("father", 25), "";
    });
    Start([] {
      DevicePlayer visitor = DevicePlayers::New();
      visitor.login = "visitor";
      return DevicePlayers::RequestChange(visitor), "";
    });
    for (int i = 0; i < 7; ++i) Start();
    EXPECT_EQ(Start([] { return DevicePlayers::RequestResident() ? "is back" : "stays away"; }),
              isSignedOut ? "is back" : "stays away");
  }
}

// A guest has no login that could bring the progress back.
TEST_F(PlayersTest, AGuestIsNotForgottenAfterManyOtherPlayers) {
  Start([] { return Win("father", 25), ""; });
  for (int visitor = 0; visitor < 24; ++visitor) {
    Start([visitor] {
      if (visitor > 0) DevicePlayers::StayResident();
      DevicePlayer next = DevicePlayers::New();
      next.login = Format("visitor {}", visitor);
      DevicePlayers::RequestChange(next);
      return "";
    });
  }
  EXPECT_EQ(Start([] { return DevicePlayers::FindWaiting("visitor 0", "") ? "waits" : "is forgotten"; }),
            "is forgotten");
  EXPECT_EQ(Start([] { return DevicePlayers::FindWaiting("visitor 4", "") ? "waits" : "is forgotten"; }), "waits");
  Start([] { return DevicePlayers::StayResident(), ""; });
  EXPECT_EQ(Start([] { return DevicePlayers::RequestResident() ? "is back" : "stays away"; }), "is back");
  EXPECT_EQ(Start(), fathers);
}

// A deletion only erases the current player. The resident gets the device back, with a login or without one.
TEST_F(PlayersTest, DeletingAnAccountRestoresTheMainPlayer) {
  for (const bool isGuest : {false, true}) {
    SCOPED_TRACE(isGuest);
    std::filesystem::remove_all(folder);
    Start([isGuest] {
      if (!isGuest) DevicePlayers::SetCurrent({.login = "his"});
      return Win("father", 25), "";
    });
    const std::string his = Start();
    Start([] { return BringDaughter(), ""; });
    Start([] { return PendingLocalReset::RequestWipe(), ""; });
    EXPECT_EQ(Start(), his);
    EXPECT_EQ(Start(WhoWaits), "");
  }
}

// After a deletion, a waiting player signs in. The empty game that the deletion has left is not kept for later.
TEST_F(PlayersTest, AnEmptyGameIsNotStoredAsAWaitingPlayer) {
  FatherPlays();
  Start([] { return BringDaughter(), ""; });
  Start([] { return BringFather(), ""; });
  Start([] { return PendingLocalReset::RequestWipe(), ""; });
  Start([] { return DevicePlayers::RequestChange(*DevicePlayers::FindWaiting("hers", "")), ""; });
  EXPECT_EQ(Start(), daughters);
  EXPECT_EQ(Start(WhoWaits), "");
  EXPECT_EQ(Start([] { return DevicePlayers::RequestResident() ? "goes" : "stays"; }), "stays");
}

// Uses the preferences and files of the previous release. The daughter plays, and the father's island is stored.
TEST_F(PlayersTest, DataOfThePreviousReleaseIsKept) {
  for (const bool isInterrupted : {false, true}) {  // while the daughter was replacing the father
    SCOPED_TRACE(isInterrupted);
    std::filesystem::remove_all(folder);
    const auto prepare = [isInterrupted] {
      Preferences::Delete("VTL_Player");
      Preferences::Set("VTL_CloudOwner", "8");
      Preferences::Set(isInterrupted ? "VM_PLAYER" : "VM_PLAYER of 7", "father");
      if (!isInterrupted) return;
      Preferences::Set("VTL_PendingLocalReset", 3);
      Preferences::Set("VTL_PendingLocalResetFormerOwner", "7");
    };
    Start([&] {
      Preferences::Set("currentMaxLevel", 30);
      SaveData::Wallet().SetCoins(4000);
      SaveData::FlushLocal(true);
      prepare();
      return "";
    });
    EXPECT_EQ(Start(), daughters);
    EXPECT_EQ(Start([] { return DevicePlayers::Current().account; }), "8");
    Start([] { return DevicePlayers::RequestChange(*DevicePlayers::FindWaiting("", "7")), ""; });
    EXPECT_EQ(Start(), "level 0, 100 coins, father, none, none, world ")
        << "only this data is kept on the device; the cloud has the rest";
  }
}

// The record of a player once had other marks, and a preference beside it: 1 if the player had never tried to sign in,
// and 2 after the first attempt. What the player had chosen was in another preference.
TEST_F(PlayersTest, MarksOfThePreviousReleaseAreUnderstood) {
  const struct {
    const char* record;
    int signIn;
    const char* now;
    const char* choice = nullptr;
  } cases[] = {
      {R"("isGuest":false)", 0, "Unknown, Own"},
      {R"("isGuest":false)", 2, "Unknown, has tried, Own"},
      {R"("isGuest":true)", 0, "Guest, has tried, Own"},
      {R"("isGuest":true)", 1, "Guest, Own"},
      {R"("isGuest":true)", 2, "Guest, has tried, Own"},
      {R"("login":"hers","account":"8","isGuest":false,"wasGuest":true)", 2, "SignedIn, has tried, Guest"},
      {R"("account":"8","isGuest":false,"isFromGuest":true,"wasGuest":true)", 2, "SignedIn, has tried, DoubtfulGuest"},
      {R"("account":"8","isGuest":false,"isSignedOut":true)", 2, "SignedOut, has tried, Own"},
      {R"("isGuest":true)", 2, "Guest, has tried, Own, Replace", R"({"account":"8","isDevice":false})"},
      {R"("isGuest":true)", 2, "Guest, has tried, Own, Merge", R"({"account":"8","isDevice":true})"},
      {R"("isGuest":true)", 2, "Guest, has tried, Own, Keep", R"({"account":"8","newId":"5","isDevice":true})"},
  };
  for (const auto& [record, signIn, now, choice] : cases) {
    SCOPED_TRACE(Format("{} {}", record, signIn));
    std::filesystem::remove_all(folder);
    Start([&] {
      Preferences::Set("player 5/VTL_Player", Format(R"({{"number":5,{}}})", record));
      if (signIn > 0) Preferences::Set("player 5/VTL_SignIn", signIn);
      if (choice) Preferences::Set("player 5/VTL_ProgressChoice", choice);
      Preferences::Set("VTL_NextPlayer", 5);
      return "";
    });
    EXPECT_EQ(Start([] {
                const DevicePlayer player = DevicePlayers::Current();
                const bool hasChosen = player.choice.plan != ProgressPlan::None && player.choice.account == "8";
                return Format("{}, {}{}{}", base::NameOf(player.signIn), player.hasTriedToSignIn ? "has tried, " : "",
                              base::NameOf(player.origin), hasChosen ? ", " + NameOf(player.choice.plan) : "");
              }),
              now);
  }
}

}  // namespace
}  // namespace game
