// What a player does with an account, with the connection cut at every call in turn. The player tries again, and
// reaches the goal. No account is lost on the way, and none is merged with another person's.
#include <gtest/gtest.h>

#include "game/accounts/CloudObjects.h"
#include "game/save/players/DevicePlayers.h"
#include "game/save/sections/ProgressData.h"
#include "tests/app/accounts/Phone.h"

namespace {
using engine::Preferences;

// Person 0 is the player of the stories, and person 1 is the stranger whom Play adds to each game.
const std::string& Google(std::size_t person) { return sdk::SimulatedGoogleSignIn::People()[person].googleId; }

// Three different levels, 13, 14 and 30, so that one number shows whose progress has won: what the
// phone began with, what was won after linking, or what came from another phone.
constexpr int levelHere = Phone::FirstLevel, levelWon = levelHere + 1, levelThere = 30;

// Adds a person who has played on another phone, and has linked a Google account there. Returns the user id.
std::string AddPlayer(Phone& phone, std::size_t person) {
  const std::string user = phone.accounts.SignIn("phone of person " + std::to_string(person)).UserId;
  phone.accounts.LinkGoogle(user, Google(person));
  phone.PutIntoCloud(user, levelThere, 4000);
  return user;
}

int Level() { return Preferences::GetInt("currentMaxLevel"); }

// Reads what the server holds for `user`. A missing row or unreadable JSON is not reported: the
// result is then the MaxLevel of a fresh ProgressData, and the caller's comparison has to catch
// it.
int LevelInCloud(Phone& phone, const std::string& user) {
  const auto row = phone.cloud.Find(user, "vtlsaveprogress");
  game::ProgressCloudObject object;
  game::ProgressData progress;
  if (row && base::FromJson(row->data, object)) progress.ReadJson(object.Json);
  return progress.MaxLevel;
}

// ---- the player's goals: each function does the steps and checks the result; an empty text means success ----

using Disturb = std::function<void()>;
using Story = std::string (*)(Phone& phone, const Disturb& disturb);

// Makes the calling function return the text of the condition, so a failed story names its broken
// step. The function must return a std::string. The commas in lists such as {"Google", "Profile"}
// do no harm, as they stand inside the parentheses of a call.
#define MUST(what) \
  if (!(what)) return #what

// The player's Google account leads to the signed-in account, which has the player's progress.
std::string IsSafe(Phone& phone, int level) {
  const std::string user = phone.accounts.UserOfGoogle(Google(0));
  MUST(Phone::SignedIn() == user);
  MUST(Level() == level);
  // The first two checks must hold at once, but the upload gets up to 100 seconds' worth of
  // frames.
  MUST(phone.Until([&] { return LevelInCloud(phone, user) == level; }, 100));
  return "";
}

std::string Links(Phone& phone, const Disturb& disturb) {
  MUST(phone.Reach(Phone::Invitation, {"Profile"}));
  // The invitation shows that the game is up. The fault is armed only now, so the start runs
  // undisturbed.
  disturb();
  // Reach taps the first name that is visible, so the list runs from the last step back to the
  // entrance: "Google" if it is there, otherwise "Profile" to get to it. After a cut, the same
  // list serves for the next try.
  MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
  return IsSafe(phone, levelHere);
}

std::string KeepsWhatIsHere(Phone& phone, const Disturb& disturb) {
  // The Google id already leads to another account, so plain linking is not enough here: the
  // player must choose between level 13 and level 30.
  const std::string there = AddPlayer(phone, 0);
  MUST(phone.Reach(Phone::Invitation, {"Profile"}));
  disturb();
  MUST(phone.Reach(Phone::Safe, {"Yes", "Keep this device", "Google", "Profile"}));
  MUST(!phone.accounts.Has(there));
  return IsSafe(phone, levelHere);
}

std::string TakesWhatIsThere(Phone& phone, const Disturb& disturb) {
  const std::string there = AddPlayer(phone, 0);
  MUST(phone.Reach(Phone::Invitation, {"Profile"}));
  disturb();
  // Both parts are needed: the text does not tell which progress has won, and the level does not
  // tell that the account is linked.
  MUST(phone.Reach([] { return Level() == levelThere && Phone::Sees(Phone::Safe); },
                   {"Use the account", "Google", "Profile"}));
  MUST(Phone::SignedIn() == there);
  return IsSafe(phone, levelThere);
}

std::string SignsOut(Phone& phone, const Disturb& disturb) {
  // The empty lambda keeps the preparation undisturbed, and `disturb` is saved for the part that
  // this story is about.
  MUST(Links(phone, [] {}).empty());
  const std::string user = Phone::SignedIn();
  // Links has just seen level 13 in the cloud, so the server learns of level 14 only if the game
  // uploads it. The check of the cloud below does not wait: the upload must be done by the time
  // the invitation is back.
  Preferences::Set("currentMaxLevel", levelWon);  // won just now
  disturb();
  MUST(phone.Reach(Phone::Invitation, {"Yes", "Google", "Profile"}));
  MUST(Phone::SignedIn() != user);
  MUST(phone.accounts.UserOfGoogle(Google(0)) == user);
  MUST(LevelInCloud(phone, user) == levelWon);
  MUST(Level() == levelWon);
  return "";
}

std::string ComesBack(Phone& phone, const Disturb& disturb) {
  MUST(SignsOut(phone, [] {}).empty());
  // The phone has another user id since the sign-out, so the account is looked up by its Google id
  // and not by SignedIn().
  const std::string user = phone.accounts.UserOfGoogle(Google(0));
  disturb();
  MUST(phone.Reach(Phone::Safe, {"Use the account", "Google", "Profile"}));
  MUST(Phone::SignedIn() == user);
  return IsSafe(phone, levelWon);
}

std::string Deletes(Phone& phone, const Disturb& disturb) {
  MUST(Links(phone, [] {}).empty());
  const std::string user = Phone::SignedIn();
  disturb();
  // The server is checked right after the level on the phone drops to 0, without waiting, so the
  // account must be gone by then.
  MUST(phone.Reach([] { return Level() == 0; }, {"Yes", "Delete account", "Profile"}));
  MUST(!phone.accounts.Has(user));
  MUST(phone.Until([] { return Phone::Sees("DRAG TO SPIN"); }, 30));
  return "";
}

std::string ComesFromAnEarlierRelease(Phone& phone, const Disturb& disturb) {
  // This has to come before the first frame, so the story does not wait for the invitation. The
  // fault is therefore armed before the start, and the calls of the start can be hit too.
  const std::string user = phone.ComeFromEarlierRelease();
  phone.accounts.LinkGoogle(user, Google(0));
  disturb();
  MUST(phone.Reach(Phone::Safe, {"Google", "Profile"}));
  MUST(Phone::SignedIn() == user);
  return IsSafe(phone, levelHere);
}

std::string GivesThePhoneToAnother(Phone& phone, const Disturb& disturb) {
  MUST(SignsOut(phone, [] {}).empty());
  const std::string user = phone.accounts.UserOfGoogle(Google(0));
  // From here on the sign-in answers with person 1, whose account with level 30 was made by Play.
  sdk::SimulatedGoogleSignIn::Debug::answer = sdk::SimulatedGoogleSignIn::Answer::SecondPerson;
  disturb();
  MUST(phone.Reach([] { return Level() == levelThere && Phone::Sees(Phone::Safe); },
                   {"Use the account", "Google", "Profile"}));
  MUST(Phone::SignedIn() == phone.accounts.UserOfGoogle(Google(1)));
  MUST(phone.accounts.UserOfGoogle(Google(0)) == user);
  MUST(LevelInCloud(phone, user) == levelWon);
  return "";
}

// The player signs out of a school account, and then signs in with a new account. Returns the school account's user id.
std::string LeavesSchool(Phone& phone) {
  if (!SignsOut(phone, [] {}).empty()) return "";
  const std::string school = phone.accounts.UserOfGoogle(Google(0));
  // The account gets another Google id on the server, and the phone's record of its current player
  // is changed to match. Google(0) can then stand for a login that is new to this phone.
  phone.accounts.LinkGoogle(school, "school");
  game::DevicePlayer player = game::DevicePlayers::Current();
  player.login = "school";
  game::DevicePlayers::SetCurrent(player);
  return school;
}

std::string MovesToANewAccount(Phone& phone, const Disturb& disturb) {
  const std::string school = LeavesSchool(phone);
  MUST(!school.empty());
  disturb();
  // The goal also waits until the phone's own record names the signed-in account, because the text
  // on the screen does not show that.
  const auto isInStep = [] { return game::DevicePlayers::Current().account == Phone::SignedIn(); };
  MUST(phone.Reach([&] { return isInStep() && Phone::Sees(Phone::Safe); }, {"Keep this device", "Google", "Profile"}));
  MUST(Phone::SignedIn() != school);
  MUST(LevelInCloud(phone, school) == levelWon);
  return IsSafe(phone, levelWon);
}

std::string MovesToAnAccountWithProgress(Phone& phone, const Disturb& disturb) {
  const std::string school = LeavesSchool(phone);
  MUST(!school.empty());
  // Must come after LeavesSchool: the Links step in there expects a Google id without an account,
  // and has no button in its list for a conflict.
  const std::string there = AddPlayer(phone, 0);
  disturb();
  MUST(phone.Reach(Phone::Safe, {"Yes", "Keep this device", "Google", "Profile"}));
  MUST(!phone.accounts.Has(there));
  MUST(LevelInCloud(phone, school) == levelWon);
  MUST(game::DevicePlayers::FindWaiting("school", "").has_value());
  return IsSafe(phone, levelWon);
}

std::string BeginsWithANewAccount(Phone& phone, const Disturb& disturb) {
  const std::string school = LeavesSchool(phone);
  MUST(!school.empty());
  disturb();
  // A new account has no progress, so using it takes the phone from level 14 to 0. The win must
  // survive in the school account.
  MUST(phone.Reach([] { return Level() == 0; }, {"Use the account", "Google", "Profile"}));
  MUST(Phone::SignedIn() == phone.accounts.UserOfGoogle(Google(0)));
  MUST(LevelInCloud(phone, school) == levelWon);
  MUST(game::DevicePlayers::FindWaiting("school", "").has_value());
  return "";
}

// The index is the test's parameter. The name becomes part of the test's name and of a folder's,
// so it must be unique and without spaces or punctuation.
const std::pair<const char*, Story> stories[] = {{"Links", Links},
                                                 {"KeepsWhatIsHere", KeepsWhatIsHere},
                                                 {"TakesWhatIsThere", TakesWhatIsThere},
                                                 {"SignsOut", SignsOut},
                                                 {"ComesBack", ComesBack},
                                                 {"Deletes", Deletes},
                                                 {"ComesFromAnEarlierRelease", ComesFromAnEarlierRelease},
                                                 {"GivesThePhoneToAnother", GivesThePhoneToAnother},
                                                 {"MovesToANewAccount", MovesToANewAccount},
                                                 {"MovesToAnAccountWithProgress", MovesToAnAccountWithProgress},
                                                 {"BeginsWithANewAccount", BeginsWithANewAccount}};

// Returns what went wrong, an empty text on success, and "enough" if there were fewer calls than `number`.
std::string Play(Story story, int number, const Fault& fault) {
  Phone phone;
  const std::string other = AddPlayer(phone, 1);
  std::string said = story(phone, [&] { phone.server->At(number, fault); });
  // A fault that is left over was never reached. A failure still comes before "enough", since an
  // undisturbed story has to succeed as well.
  const bool isEnough = phone.server->HasFaultsLeft();
  if (said.empty() && phone.accounts.UserOfGoogle(Google(1)) != other) said = "another player's account is gone";
  if (!said.empty()) return said + "\n" + app::DescribeInterface();
  return isEnough ? "enough" : "";
}

class EveryCallCut : public testing::TestWithParam<std::size_t> {};
INSTANTIATE_TEST_SUITE_P(A, EveryCallCut, testing::Range<std::size_t>(0, std::size(stories)),
                         [](const auto& test) { return std::string(stories[test.param].first); });

TEST_P(EveryCallCut, NoAccountIsLostOrMixedUp) {
  const std::string title = stories[GetParam()].first;
  const Story story = stories[GetParam()].second;
  // Each round plays 4 numbers with 2 faults, thus 8 games. If a story makes 6 calls, the rounds
  // are 1 to 4 and 5 to 8; numbers 7 and 8 report "enough", and the loop ends with `calls` at 8.
  const Fault faults[] = {Fault::Cut(), Fault::Refuse(server::StatusCode::Unavailable)};
  constexpr int sideBySide = 4;
  int calls = 0;
  for (bool goesOn = true; goesOn;) {
    std::vector<std::pair<std::string, OwnProcess>> games;
    for (int i = 0; i < sideBySide; ++i) {
      const int number = ++calls;
      for (const Fault& fault : faults) {
        // The address tells the first fault from the second: "Links3" is the cut, "Links3r" the
        // refusal.
        const std::string name = title + std::to_string(number) + (&fault == faults ? "" : "r");
        games.emplace_back(name, OwnProcess(OwnProcess::NewFolder(name), [&] { return Play(story, number, fault); }));
      }
    }
    // Results are collected in a second loop, after all games of the round have been created, so
    // that they can run side by side.
    for (auto& [name, game] : games) {
      const std::string said = game.Result();
      if (said == "enough") goesOn = false;
      EXPECT_TRUE(said.empty() || said == "enough") << name << ": " << said;
    }
  }
  // `calls` grows in steps of 4, so this demands a second round: in the first one, every fault
  // must have been reached.
  EXPECT_GT(calls, 4);
}

}  // namespace
