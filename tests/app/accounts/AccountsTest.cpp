// Tests of accounts in the whole game: what the player sees, and what the server stores about the player.
#include <gtest/gtest.h>

#include <thread>

#include "base/SharedTask.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Files.h"
#include "engine/platform/Window.h"
#include "engine/scene/World.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/island/VortelMaster.h"
#include "game/run/flow/FSMManager.h"
#include "game/save/CurrencyManager.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/players/DevicePlayers.h"
#include "sdk/core/AndroidKeychainService.h"
#include "server/accounts/IAccountService.h"
#include "tests/app/accounts/Phone.h"

namespace {
constexpr const char* getAccount = "nakama.api.AccountService/GetAccount";
constexpr const char* synchronize = "nakama.api.SyncedStorage/SyncedStorageSynchronize";
const server::StatusCode unavailable = server::StatusCode::Unavailable;

// Runs `story` in a process of its own. It returns the condition that did not hold, or an empty text.
void Play(const char* name, const std::function<std::string()>& story) {
  const std::string said = OwnProcess(OwnProcess::NewFolder(name), story).Result();
  EXPECT_TRUE(said.empty()) << said;
}
#define MUST(what) \
  if (!(what)) return #what "\n" + app::DescribeInterface()

std::string FramesToTheFirstLevel(app::DrivenGame& game) {
  const auto waits = [] {
    const auto phases = game::FSMManager::Instance();
    return phases && phases->CurrentPhase == game::GamePhase::MAIN_MENU;
  };
  while (!waits() && game.Frames() < 2000) game.RunFrame();
  return std::to_string(game.Frames());
}

TEST(Accounts, ASlowServerDoesNotDelayTheFirstLevel) {
  const std::string alone = OwnProcess(OwnProcess::NewFolder("alone"), [] {
                              app::DrivenGame game(app::StartGame);
                              return FramesToTheFirstLevel(game);
                            }).Result();
  const std::string beside = OwnProcess(OwnProcess::NewFolder("beside"), [] {
                               Phone phone;
                               engine::Preferences::DeleteAll();  // a new player
                               for (const char* method : {"Echo", "AuthenticateDevice"}) {
                                 phone.server->Next(std::string("nakama.api.Nakama/") + method, Fault::Slow(3600), 99);
                               }
                               return FramesToTheFirstLevel(phone.game);
                             }).Result();
  EXPECT_EQ(beside, alone);
  EXPECT_LT(std::stoi(alone), 120);
}

TEST(Accounts, APlayerOfAnEarlierReleaseKeepsTheAccount) {
  Play("earlier", [] {
    Phone phone;
    const std::string user = phone.ComeFromEarlierRelease();
    MUST(phone.Until([] { return !Phone::SignedIn().empty(); }, 60));
    MUST(Phone::SignedIn() == user);
    MUST(phone.Until([&] { return phone.accounts.UserOf(phone.formerId).empty(); }, 60));
    return std::string();
  });
}

// A phone whose keychain opens some time after the game has started.
struct LatePlugin : sdk::KeychainPlugin {
  inline static std::map<std::string, std::string> values;
  inline static std::atomic<bool> ready = false;
  bool isReady() override { return ready; }
  bool setString(const std::string& key, const std::string& value) override {
    if (ready) values[key] = value;
    return ready;
  }
  bool hasKey(const std::string& key) override { return ready && values.contains(key); }
  std::string getString(const std::string& key, const std::string& otherwise) override {
    return hasKey(key) ? values[key] : otherwise;
  }
  bool deleteKey(const std::string& key) override { return ready && (values.erase(key), true); }
};

TEST(Accounts, AKeychainThatAnswersLateKeepsTheSameAccount) {
  Play("latekeychain", [] {
    Phone phone;
    const server::Session session = phone.accounts.SignIn("his other phone");
    LatePlugin::values = {{"nakama.token", session.Token}, {"nakama.refresh_token", session.RefreshToken}};
    sdk::KeychainPlugin::Create = [] { return std::make_unique<LatePlugin>(); };
    engine::Preferences::Set("keychain.patience", 10);
    phone.Until([] { return false; }, 60);
    MUST(Phone::SignedIn().empty());
    LatePlugin::ready = true;
    MUST(phone.Until([] { return !Phone::SignedIn().empty(); }, 100));
    MUST(Phone::SignedIn() == session.UserId);
    return std::string();
  });
}

class NoServer : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(AndNoNetwork, NoServer, testing::Bool());

TEST_P(NoServer, ThePlayerIsSignedInOnceTheServerCanBeReached) {
  Play("offline", [hasNoNetwork = GetParam()] {
    Phone phone;
    phone.game.SetOnline(!hasNoNetwork);
    phone.server->Next("nakama.api.Nakama/AuthenticateDevice", Fault::Refuse(unavailable), 1000);
    phone.Until([] { return false; }, 150);  // until no code tries again
    MUST(Phone::SignedIn().empty());
    phone.server->CalmDown();
    phone.game.SetOnline(true);
    MUST(phone.Until([] { return !Phone::SignedIn().empty(); }, hasNoNetwork ? 15 : 100));
    return std::string();
  });
}

TEST(Accounts, TheSignInIsRepeatedAfterInternalServerErrors) {
  Play("ill", [] {
    Phone phone;
    phone.server->Next("nakama.api.Nakama/AuthenticateDevice", Fault::Refuse(server::StatusCode::Internal), 6);
    MUST(phone.Until([] { return !Phone::SignedIn().empty(); }, 250));
    MUST(!phone.server->HasFaultsLeft());
    return std::string();
  });
}

TEST(Accounts, AFailedPreparationOfTheSignInIsRepeated) {
  Play("unprepared", [] {
    Phone phone;
    int tries = 0;
    std::string told;
    sdk::MorvikTevlaServices::WhenServiceRegistered<server::INakamaApiService>([&](const auto& api) {
      api->OnPostAuthentication().Add("Full disk", [&](const std::string&, bool, const auto&) {
        return ++tries == 1 ? base::FailedTask(std::make_exception_ptr(base::IoError("no space"))) : base::AllOf({});
      });
      api->OnAuthenticationCompleted().Add("Game", [&](const std::string& user, bool) { told = user; });
    });
    MUST(phone.Until([&] { return !told.empty(); }, 150));
    MUST(tries == 2);
    return std::string();
  });
}

TEST(Accounts, ACallWaitsForASessionThatIsRenewedSlowly) {
  Play("renewal", [] {
    Phone phone;
    MUST(phone.Until([] { return !Phone::SignedIn().empty(); }, 30));
    phone.server->Next(getAccount, Fault::Refuse(server::StatusCode::Unauthenticated));
    phone.server->Next("nakama.api.Nakama/SessionRefresh", Fault::Slow(2));
    const auto asking = sdk::MorvikTevlaServices::Get<server::IAccountService>()->HasNoLoginAsync();
    MUST(phone.Until([&] { return asking.HasEnded(); }, 20));
    MUST(asking.Result());
    return std::string();
  });
}

TEST(Accounts, AnOpenProfileShowsTheGoogleLoginAfterALateSignIn) {
  Play("early", [] {
    Phone phone;
    phone.server->Next("nakama.api.Nakama/AuthenticateDevice", Fault::Refuse(unavailable), 1000);
    MUST(phone.Reach("PROFILE", {"Profile"}));
    MUST(!Phone::Sees(Phone::Invitation));
    phone.server->CalmDown();
    MUST(phone.Until([] { return Phone::Sees(Phone::Invitation); }, 60));
    return std::string();
  });
}

TEST(Accounts, NoLinkReminderWhenTheAccountIsLinkedAndTheServerIsSilent) {
  Play("silent", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    app::TapOneOf(phone.game, {"Close"});
    phone.server->Next(getAccount, Fault::Refuse(unavailable), 1000);
    phone.game.RunFrames(1);
    app::TapOneOf(phone.game, {"Profile"});
    MUST(phone.Until([] { return Phone::Sees("NO CONNECTION") || Phone::Sees(Phone::Invitation); }, 20));
    MUST(!Phone::Sees(Phone::Invitation));
    phone.server->CalmDown();
    MUST(phone.Until([] { return Phone::Sees(Phone::Safe); }, 20));
    return std::string();
  });
}

// Autoplay then plays the run.
void BeginRun(Phone& phone) {
  engine::Autoplay::isOn = true;
  while (app::Phase() != "GAME") {
    if (!app::TapOneOf(phone.game, {"Close", "Play"})) phone.game.Tap({0.5f, 0.5f});
    phone.game.RunFrames(0.5);
  }
}

class LateSignIn : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(After, LateSignIn, testing::Values(10, 20));

TEST_P(LateSignIn, DoesNotInterruptARun) {
  Play("late", [seconds = GetParam()] {
    Phone phone;
    phone.accounts.BelongToOnePlayer("player", "his Google account");
    phone.PutIntoCloud("player", 30, 4000);
    phone.server->Next("nakama.api.Nakama/AuthenticateDevice", Fault::Slow(seconds));
    BeginRun(phone);
    MUST(Phone::SignedIn().empty());
    MUST(phone.Until([] { return app::Phase() == "SUCCESS"; }, 120));
    MUST(phone.Reach([] { return engine::Preferences::GetInt("currentMaxLevel") == 30; }, {"Next", "Go on", "Claim"}));
    return std::string();
  });
}

// The player has chosen the account's progress, and begins a level before the server has answered.
TEST(Accounts, ARunContinuesWhileTheAccountsProgressIsLoading) {
  Play("meanwhile", [] {
    Phone phone;
    const std::string there = phone.accounts.SignIn("his other phone").UserId;
    phone.accounts.LinkGoogle(there, sdk::SimulatedGoogleSignIn::People()[0].googleId);
    phone.PutIntoCloud(there, 30, 4000);
    phone.server->Next("nakama.api.AccountService/MergeAccount", Fault::Slow(12));
    MUST(phone.Reach("WHICH PROGRESS?", {"Google", "Profile"}));
    MUST(phone.Reach([] { return !Phone::Sees("WHICH PROGRESS?"); }, {"Use the account"}));
    BeginRun(phone);
    MUST(Phone::SignedIn() != there);
    MUST(phone.Until([&] { return Phone::SignedIn() == there; }, 20));
    phone.game.RunFrames(2);
    MUST(!Phone::Sees("Loading your progress..."));
    MUST(phone.Until([] { return app::Phase() == "SUCCESS"; }, 60));
    MUST(phone.Reach([] { return engine::Preferences::GetInt("currentMaxLevel") == 30; }, {"Next", "Go on"}));
    return std::string();
  });
}

class SignInDuringARun : public testing::TestWithParam<game::GamePhase> {};
INSTANTIATE_TEST_SUITE_P(In, SignInDuringARun,
                         testing::Values(game::GamePhase::GAME, game::GamePhase::FAILURE, game::GamePhase::BONUSEND,
                                         game::GamePhase::SUCCESS));

// The run stands still below the profile, so the progress must not wait for its end.
TEST_P(SignInDuringARun, BringsTheAccountsProgressAtOnce) {
  Play("during", [phase = GetParam()] {
    Phone phone;
    const std::string there = phone.accounts.SignIn("the player's other phone").UserId;
    phone.accounts.LinkGoogle(there, sdk::SimulatedGoogleSignIn::People()[0].googleId);
    phone.PutIntoCloud(there, 30, 4000);
    BeginRun(phone);
    MUST(phone.Reach(Phone::Invitation, {"Profile", "More settings", "Settings"}, 10));
    game::FSMManager::Instance()->CurrentPhase = phase;
    MUST(phone.Reach([] { return engine::Preferences::GetInt("currentMaxLevel") == 30; }, {"Use the account", "Google"},
                     15));
    MUST(phone.Reach("LEVEL 31", {"Close"}, 30));
    return std::string();
  });
}

// The player has chosen the account's progress, and then loses the connection.
TEST(Accounts, LoadingTheAccountsProgressEndsWhenTheConnectionIsLost) {
  Play("tunnel", [] {
    Phone phone;
    const std::string there = phone.accounts.SignIn("his other phone").UserId;
    phone.accounts.LinkGoogle(there, sdk::SimulatedGoogleSignIn::People()[0].googleId);
    phone.PutIntoCloud(there, 30, 4000);
    MUST(phone.Reach("WHICH PROGRESS?", {"Google", "Profile"}));
    phone.server->Next(synchronize, Fault::Refuse(unavailable), 1000);
    MUST(phone.Reach("Loading your progress...", {"Use the account"}));
    phone.game.SetOnline(false);
    MUST(phone.Until([] { return !Phone::Sees("Loading your progress..."); }, 15));
    phone.game.SetOnline(true);
    // The player tries again, and is not asked again.
    MUST(phone.Reach("Loading your progress...", {"Google"}));
    MUST(!Phone::Sees(Phone::Safe));
    phone.server->CalmDown();
    MUST(phone.Until([] { return engine::Preferences::GetInt("currentMaxLevel") == 30; }, 60));
    return std::string();
  });
}

TEST(Accounts, LateProgressFromTheCloudWaitsUntilTheBallShopIsClosed) {
  Play("shop", [] {
    Phone phone;
    phone.accounts.BelongToOnePlayer("player", "his Google account");
    phone.PutIntoCloud("player", 30, 4000);
    phone.server->Next(synchronize, Fault::Refuse(unavailable), 1000);
    MUST(phone.Reach("RANDOM BALL", {"SKINS"}));
    phone.server->CalmDown();
    phone.Until([] { return false; }, 60);
    MUST(Phone::Sees("RANDOM BALL"));
    MUST(phone.Reach([] { return engine::Preferences::GetInt("currentMaxLevel") == 30; }, {"Back"}, 20));
    return std::string();
  });
}

// A player who always starts on the island gets the progress there, but not during a purchase.
TEST(Accounts, LateProgressFromTheCloudWaitsUntilTheIslandsShopIsClosed) {
  Play("island", [] {
    engine::Files::SetTuningFile("tests/play/server/island.json");
    Phone phone;
    engine::Preferences::Set("currentMaxLevel", 23);
    engine::Preferences::Set("MasterPopupShowed", 1);
    engine::Preferences::Set("VM_PLAYER", R"({"towerTutorial":"","attackTutorial":"DONE","betTutorial":"bet",)"
                                          R"("autoPlayTutorial":"autoPlay","stealTutorial":"DONE"})");
    phone.accounts.BelongToOnePlayer("player", "his Google account");
    phone.PutIntoCloud("player", 30, 4000);
    phone.server->Next(synchronize, Fault::Refuse(unavailable), 1000);
    const auto isIn = [](const char* mode) {
      const auto island = engine::First<game::VortelMaster>();
      return island && island->currentSubMenu == mode;
    };
    MUST(phone.Reach([&] { return isIn("shop"); }, {"Shop"}));
    phone.server->CalmDown();
    phone.Until([] { return false; }, 60);
    MUST(isIn("shop"));
    MUST(phone.Reach([] { return engine::Preferences::GetInt("currentMaxLevel") == 30; }, {"Play"}, 20));
    return std::string();
  });
}

// The player opens another screen while the login takes its time.
TEST(Accounts, TheQuestionWhichProgressToKeepAppearsOverAnyScreen) {
  Play("elsewhere", [] {
    Phone phone;
    const std::string there = phone.accounts.SignIn("his other phone").UserId;
    phone.accounts.LinkGoogle(there, sdk::SimulatedGoogleSignIn::People()[0].googleId);
    phone.PutIntoCloud(there, 30, 4000);
    MUST(phone.Reach(Phone::Invitation, {"Profile"}));
    phone.server->Next("nakama.api.AccountService/LinkGoogle", Fault::Slow(4));
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Google"}));
    phone.game.RunFrames(0.1);
    MUST(app::TapOneOf(phone.game, {"Close"}));
    MUST(phone.Reach("Privacy", {"Settings"}, 3));
    MUST(phone.Until([] { return Phone::Sees("WHICH PROGRESS?"); }, 20));
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Use the account"}));
    MUST(phone.Until([] { return engine::Preferences::GetInt("currentMaxLevel") == 30; }, 10));
    return std::string();
  });
}

struct OtherProgress {
  int level;
  bool isReadable;
  const char* loss;  // what the game says before it deletes that progress; null if it deletes without a question
};
class KeepsThisDevice : public testing::TestWithParam<OtherProgress> {};
INSTANTIATE_TEST_SUITE_P(Instead, KeepsThisDevice,
                         testing::Values(OtherProgress{30, true, "Level 31 in the account will be deleted."},
                                         OtherProgress{30, false, "The progress in the account will be deleted."},
                                         OtherProgress{5, true, nullptr}));

TEST_P(KeepsThisDevice, AndConfirmsItIfTheAccountMayBeFurther) {
  Play("kept", [other = GetParam()] {
    Phone phone;
    const std::string there = phone.accounts.SignIn("the player's lost phone").UserId;
    phone.accounts.LinkGoogle(there, sdk::SimulatedGoogleSignIn::People()[0].googleId);
    phone.PutIntoCloud(there, other.level, 4000);
    if (!other.isReadable) phone.server->Next(StandInStorage::get, Fault::Refuse(unavailable), 1000);
    MUST(phone.Reach("WHICH PROGRESS?", {"Google", "Profile"}));
    phone.server->CalmDown();
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Keep this device"}));
    if (other.loss) {
      MUST(phone.Until([&] { return Phone::Sees(other.loss); }, 3));
      phone.game.RunFrames(10);
      MUST(phone.accounts.Has(there));
      MUST(app::TapOneOf(phone.game, {"Yes"}));
    }
    MUST(phone.Until([] { return Phone::Sees(Phone::Safe); }, 30));
    MUST(!phone.accounts.Has(there));
    MUST(engine::Preferences::GetInt("currentMaxLevel") == Phone::FirstLevel);
    return std::string();
  });
}

// Google's page, with a player who types a password.
struct SlowPlayer : sdk::SimulatedGoogleSignIn::Sheet {
  void Ask(std::function<void(const sdk::SimulatedGoogleSignIn::Person*)>) override {}
};

TEST(Accounts, APlayerMayTakeLongToChooseAGoogleAccount) {
  Play("long", [] {
    Phone phone;
    SlowPlayer page;
    MUST(phone.Reach(Phone::Invitation, {"Profile"}));
    sdk::SimulatedGoogleSignIn::Debug::answer = sdk::SimulatedGoogleSignIn::Answer::Sheet;
    sdk::SimulatedGoogleSignIn::Sheet::Current = &page;
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Google"}));
    MUST(!phone.Until([] { return Phone::Sees("NO CONNECTION"); }, 20));
    return std::string();
  });
}

TEST(Accounts, TheLoginButtonsWorkAgainAfterTheAnswerToALinkIsLost) {
  Play("lost", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Invitation, {"Profile"}));
    phone.server->Next("nakama.api.AccountService/LinkGoogle", Fault::Slow(3600));
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Google"}));
    MUST(phone.Until([] { return Phone::Sees("NO CONNECTION"); }, 15));
    MUST(phone.Reach("SIGN OUT?", {"Google", "Profile"}));
    return std::string();
  });
}

TEST(Accounts, SignOutIsRefusedWithAReasonWhenTheLoginWasUnlinkedElsewhere) {
  Play("guest", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    const std::string user = Phone::SignedIn();
    phone.game.RunFrames(30);  // until the player's progress is in the cloud
    phone.accounts.LinkGoogle(user, "");
    MUST(phone.Reach("Link an account first or your progress is lost.", {"Yes", "Google"}));
    MUST(Phone::Sees(Phone::Invitation));
    MUST(Phone::SignedIn() == user);
    return std::string();
  });
}

// Support has blocked the account by mistake, and opens it again later.
TEST(Accounts, ProgressMadeWhileTheAccountWasBlockedIsSavedLater) {
  Play("blocked", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    app::TapOneOf(phone.game, {"Close"});
    phone.game.RunFrames(30);  // until the player's progress is in the cloud
    const std::string user = Phone::SignedIn(), why = "User account banned.";
    for (const char* method : {"SessionRefresh", "AuthenticateDevice", "AuthenticateGoogle"}) {
      phone.server->Next(std::string("nakama.api.Nakama/") + method,
                         Fault::Refuse(server::StatusCode::PermissionDenied, why), 9999);
    }
    phone.server->EndSessions(user, why);
    game::CurrencyManager::AddCurrency(50);
    phone.game.RunFrames(60);
    MUST(phone.Reach("PROFILE", {"Profile"}));
    MUST(!game::DevicePlayers::Current().login.empty());
    phone.server->CalmDown();
    const auto isSaved = [&] {
      return phone.cloud.Find(user, "vtlsavewallet")->data.find("1300") != std::string::npos;
    };
    MUST(phone.Until(isSaved, 300));
    return std::string();
  });
}

// The answer to the deletion is lost. The player stays signed in, and completes the deletion by trying again.
TEST(Accounts, AnUnansweredDeletionErasesNothingUntilThePlayerTriesAgain) {
  Play("unanswered", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    const std::string user = Phone::SignedIn();
    phone.server->Next("nakama.api.AccountService/DeleteAccount", Fault::Slow(3600));
    MUST(phone.Reach("COULD NOT DELETE, TRY AGAIN LATER", {"Yes", "Delete account"}));
    MUST(Phone::SignedIn() == user);
    MUST(engine::Preferences::GetInt("currentMaxLevel") == Phone::FirstLevel);
    MUST(phone.Reach("DRAG TO SPIN", {"Yes", "Delete account"}));
    MUST(engine::Preferences::GetInt("currentMaxLevel") == 0);
    MUST(!phone.accounts.Has(user));
    return std::string();
  });
}

TEST(Accounts, LeavingTheGameRightAfterTheSignInDoesNotDelayItsEnd) {
  Play("away", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    const std::string user = Phone::SignedIn();
    phone.game.RunFrames(30);  // until the player's progress is in the cloud
    MUST(phone.Reach(Phone::Invitation, {"Yes", "Google", "Profile"}));
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Google"}));
    MUST(phone.Until([&] { return Phone::SignedIn() == user; }, 20));
    phone.game.Leave(20);
    MUST(Phone::SignedIn() == user);
    MUST(phone.Until([] { return Phone::Sees(Phone::Safe); }, 10));
    return std::string();
  });
}

// On a phone the keyboard would cover the answers, and the tap that closes it could hit one of them.
TEST(Accounts, TheQuestionWhichProgressToKeepClosesTheKeyboard) {
  Play("writing", [] {
    Phone phone;
    const std::string there = phone.accounts.SignIn("his other phone").UserId;
    phone.accounts.LinkGoogle(there, sdk::SimulatedGoogleSignIn::People()[0].googleId);
    phone.PutIntoCloud(there, 30, 4000);
    MUST(phone.Reach(Phone::Invitation, {"Profile"}));
    phone.server->Next("nakama.api.AccountService/LinkGoogle", Fault::Slow(5));
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Google"}));
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Edit name"}));
    MUST(engine::Window::HasKeyboard());
    MUST(phone.Until([] { return Phone::Sees("WHICH PROGRESS?"); }, 20));
    MUST(!engine::Window::HasKeyboard());
    return std::string();
  });
}

class TakenOver : public testing::TestWithParam<std::tuple<bool, bool>> {};
INSTANTIATE_TEST_SUITE_P(And, TakenOver, testing::Combine(testing::Bool(), testing::Bool()));

// Either the player's account was merged into a stranger's on another phone, or the player is a guest and another
// person has linked a phone with the same id. The guest has once tried to sign in, which may have linked the account.
TEST_P(TakenOver, ThePlayerChoosesBetweenTheProgressHereAndInTheAccount) {
  Play("taken", [isGuest = std::get<0>(GetParam()), keeps = std::get<1>(GetParam())] {
    constexpr int levelThere = 30;
    Phone phone;
    MUST(isGuest ? phone.Reach(Phone::Invitation, {"Profile"}) : phone.Reach(Phone::Safe, {"Google", "Profile"}));
    if (isGuest) game::CurrentPlayer::NoteSignIn();
    // Until the player's progress is in the cloud, or is known to be in no account.
    phone.Until([] { return false; }, 10);
    const std::string user = Phone::SignedIn();
    const std::string other = isGuest ? user : phone.accounts.SignIn("another phone").UserId;
    phone.accounts.LinkGoogle(other, "somebody else");
    phone.PutIntoCloud(other, levelThere, 4000);
    if (!isGuest) phone.accounts.MergeElsewhere(user, other);

    MUST(phone.Reach("WHICH PROGRESS?", {"Close"}));
    const auto level = [] { return engine::Preferences::GetInt("currentMaxLevel"); };
    const auto isSettled = [&] {
      const bool isInOther = Phone::SignedIn() == other;
      return keeps ? !isInOther && !Phone::SignedIn().empty() : isInOther && level() == levelThere;
    };
    MUST(phone.Reach(isSettled, {keeps ? "Keep this device" : "Use the account"}));
    phone.Until([] { return false; }, 20);
    MUST(level() == (keeps ? Phone::FirstLevel : levelThere));
    MUST(!Phone::Sees("WHICH PROGRESS?"));
    MUST(phone.accounts.Has(other));
    return std::string();
  });
}

// A guest who has never tried to sign in is not asked.
TEST(Accounts, AGuestLeavesAnAccountThatAnotherPhoneHasLinked) {
  Play("sold", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Invitation, {"Profile"}));
    phone.Until([] { return false; }, 10);  // until the player is known to have no login
    const std::string user = Phone::SignedIn();
    phone.accounts.LinkGoogle(user, "somebody else");
    phone.PutIntoCloud(user, 30, 4000);
    bool isAsked = false;
    const auto hasLeft = [&] {
      isAsked |= Phone::Sees("WHICH PROGRESS?");
      return Phone::SignedIn() != user && !Phone::SignedIn().empty();
    };
    MUST(phone.Reach(hasLeft, {"Close"}));
    phone.Until([] { return false; }, 20);
    MUST(!isAsked && !Phone::Sees("WHICH PROGRESS?") && !Phone::Sees("SIGNED OUT"));
    MUST(engine::Preferences::GetInt("currentMaxLevel") == Phone::FirstLevel);
    MUST(phone.accounts.UserOfGoogle("somebody else") == user);
    return std::string();
  });
}

// The player's daughter signs in on this phone with her login. Then the player signs in again.
TEST(Accounts, ThePlayersIslandIsBackAfterAnotherPlayerUsedThePhone) {
  Play("daughter", [] {
    Phone phone;
    const auto& people = sdk::SimulatedGoogleSignIn::People();
    const std::string hers = phone.accounts.SignIn("her phone").UserId;
    phone.accounts.LinkGoogle(hers, people[1].googleId);
    phone.PutIntoCloud(hers, 30, 4000);
    engine::Preferences::Set("VM_PLAYER", R"({"attackTutorial":"DONE"})");
    const auto hasIsland = [] { return engine::Preferences::GetText("VM_PLAYER").find("DONE") != std::string::npos; };
    const auto level = [] { return engine::Preferences::GetInt("currentMaxLevel"); };
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    phone.game.RunFrames(10);  // until the player's progress is in the cloud

    sdk::SimulatedGoogleSignIn::Debug::answer = sdk::SimulatedGoogleSignIn::Answer::SecondPerson;
    MUST(phone.Reach(Phone::Invitation, {"Yes", "Google", "Profile"}));
    MUST(phone.Reach([&] { return level() == 30; }, {"Use the account", "Google", "Profile"}));
    phone.game.RunFrames(5);
    MUST(!hasIsland());

    sdk::SimulatedGoogleSignIn::Debug::answer = sdk::SimulatedGoogleSignIn::Answer::FirstPerson;
    MUST(phone.Reach(Phone::Invitation, {"Yes", "Google", "Profile"}));
    MUST(phone.Reach([&] { return level() == Phone::FirstLevel; }, {"Use the account", "Google", "Profile"}));
    phone.game.RunFrames(5);
    MUST(hasIsland());
    return std::string();
  });
}

// The player has chosen another account's progress, and the game was killed before the server got the choice.
TEST(Accounts, AnUnsentChoiceForAnotherAccountDoesNotBlockTheUpload) {
  Play("old choice", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Invitation, {"Profile"}));
    MUST(phone.Until([] { return game::DevicePlayers::Current().IsGuest(); }, 30));
    game::CurrentPlayer::Choose(game::ProgressPlan::Replace, "an account");
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    MUST(phone.Until([&] { return phone.cloud.Find(Phone::SignedIn(), "vtlsaveprogress").has_value(); }, 30));
    MUST(engine::Preferences::GetInt("currentMaxLevel") == Phone::FirstLevel);
    return std::string();
  });
}

// The player's account was merged into a stranger's on another phone. The question comes while the player looks at the
// profile.
TEST(Accounts, TheProfileShowsTheNewAccountAfterTheProgressWasChosen) {
  Play("under", [] {
    Phone phone;
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    phone.Until([] { return false; }, 10);  // until the player's progress is in the cloud
    const std::string user = Phone::SignedIn(), other = phone.accounts.SignIn("another phone").UserId;
    phone.accounts.LinkGoogle(other, "somebody else");
    phone.PutIntoCloud(other, 30, 4000);
    phone.accounts.MergeElsewhere(user, other);
    MUST(phone.Until([] { return Phone::Sees("WHICH PROGRESS?"); }, 200));
    phone.game.RunFrames(1);
    MUST(app::TapOneOf(phone.game, {"Keep this device"}));
    MUST(phone.Until([] { return Phone::Sees("PROFILE") && Phone::Sees(Phone::Invitation); }, 30));
    MUST(!Phone::Sees(Phone::Safe));
    return std::string();
  });
}

class Presence : public testing::TestWithParam<server::PresenceMode> {};
INSTANTIATE_TEST_SUITE_P(By, Presence, testing::Values(server::PresenceMode::Heartbeat, server::PresenceMode::Stream));

TEST_P(Presence, TheServerSeesThePlayerOnlineAndOffline) {
  Play("presence", [mode = GetParam()] {
    Phone phone([mode](server::NakamaSettingsAsset& settings) {
      settings.enableAutoPresence = settings.sendOfflineWhenBackgrounded = true;
      settings.presenceMode = mode;
    });
    std::string user;
    const auto isLast = [&](const char* status) {
      std::vector<std::string> seen = phone.presence.Seen(user);
      std::erase(seen, "gone");  // the end of a stream may arrive at any time after the last status
      return !seen.empty() && seen.back() == status;
    };
    const auto isOnline = [&] { return isLast("Online"); };
    const auto isOfflineSoon = [&] {  // while no frame of the game runs
      base::ReleaseTasks();
      for (int waited = 0; waited < 10'000 && !isLast("Offline"); ++waited) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
      }
      return isLast("Offline");
    };
    MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
    user = Phone::SignedIn();
    MUST(phone.Until(isOnline, 60));

    engine::World::Pause(true);
    MUST(isOfflineSoon());
    engine::World::Pause(false);
    MUST(phone.Until(isOnline, 60));

    if (mode == server::PresenceMode::Stream) {
      phone.presence.CutStreams();
      MUST(phone.Until([&] { return phone.presence.OpenStreams() == 0; }, 60));
      MUST(phone.Until([&] { return phone.presence.OpenStreams() == 1 && isOnline(); }, 60));
    }
    phone.game.RunFrames(30);  // until the player's progress is in the cloud
    MUST(phone.Reach(Phone::Invitation, {"Yes", "Google", "Profile"}));
    MUST(Phone::SignedIn() != user);
    MUST(isLast("Offline"));

    user = Phone::SignedIn();
    MUST(phone.Until(isOnline, 60));
    if (mode == server::PresenceMode::Heartbeat) {  // the game ends before the server has answered the last ping
      constexpr auto ping = "nakama.api.Presence/PresencePing";
      phone.server->Next(ping, Fault::Slow(0.03));
      MUST(phone.Until([&] { return phone.server->IsAnswering(ping); }, 60));
    }
    phone.game.End();
    MUST(isOfflineSoon());
    return std::string();
  });
}

}  // namespace
