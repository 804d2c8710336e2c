// Players use their accounts at random while calls fail at random. No account is lost unless the player has given it
// up, and nobody gets another player's logins.
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "sdk/core/MorvikTevlaServices.h"
#include "server/accounts/NakamaApiService.h"
#include "server/accounts/linking/LinkedAuthProvidersCache.h"
#include "tests/server/support/MemoryStorage.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

namespace {
using Choice = AccountConflictChoice;

// The player is both the device and the one who answers the questions about conflicts and platform
// changes. The answers note in givenUp which accounts may disappear; any other account that was
// seen has to remain reachable.
struct Player : TestDevice, IAccountConflictResolver, IPlatformAccountChangeResolver {
  explicit Player(unsigned seed) : random(seed) {
    sdk::MorvikTevlaServices::Add<IStorageService>(storage);
    // The pointer does not own the player, who lives on the test's stack, so its deleter does
    // nothing. The destructor has to clear the registry, or the pointer would outlive the object.
    PlatformAccountChangeResolverRegistry::Register(std::shared_ptr<Player>(this, [](auto*) {}));
    settings->platformAccountCheckEnabled = OneOf(2) == 0;
    identity->googleId = "anna";
    Begin();
  }
  ~Player() {
    PlatformAccountChangeResolverRegistry::Clear();
    sdk::MorvikTevlaServices::Clear();
  }

  void Begin() {
    api = std::make_shared<NakamaApiService>(Needs());
    api->OnPostAuthentication().Add("storage", [this](const std::string& user, auto...) {
      // The stored data belongs to one user. A different user, including the very first one, makes
      // the storage drop what it holds before the new owner uses it.
      if (std::exchange(owner, user) != user) storage->Invalidate();
      return base::AllOf({});
    });
  }
  int OneOf(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

  base::SharedTask<Choice> ResolveAsync(AccountConflict conflict, base::CancellationToken) override {
    const auto choice = static_cast<Choice>(OneOf(3));
    const auto looking = co_await base::Settled(conflict.PreviewIncomingAsync());
    // Without the preview the incoming user's ID is unknown and could not be noted as given up, so
    // the conflict is aborted.
    if (!looking.HasSucceeded()) co_return Choice::Abort;
    if (choice == Choice::KeepCurrentAccount) givenUp.insert(looking.Result().UserId);
    if (choice == Choice::SwitchToIncomingAccount) givenUp.insert(conflict.Current.UserId);
    co_return choice;
  }
  // Nothing is added to givenUp here: switching to the platform account must leave the former
  // account reachable.
  base::SharedTask<PlatformAccountChangeDecision> ResolveAsync(PlatformAccountCheck, base::CancellationToken) override {
    co_return static_cast<PlatformAccountChangeDecision>(OneOf(2));
  }

  void SetFault() {
    constexpr const char* methods[] = {"Nakama/AuthenticateDevice",     "Nakama/AuthenticateGoogle",
                                       "Nakama/SessionRefresh",         "AccountService/GetAccount",
                                       "AccountService/UnlinkDeviceV2", "AccountService/LinkDevice",
                                       "AccountService/LinkGoogle",     "AccountService/MergeAccount",
                                       "AccountService/LinkEmail",      "Nakama/AuthenticateEmail"};
    const double pause = OneOf(30);
    const Fault faults[] = {Fault::Slow(pause),
                            Fault::Late(pause),
                            Fault::Cut(),
                            Fault::Twice(),
                            Fault::Refuse(StatusCode::Unavailable),
                            Fault::Refuse(StatusCode::Unauthenticated),
                            Fault::Refuse(StatusCode::Cancelled)};
    // One of the ten methods gets one of the seven faults for one to three calls. Both numbers
    // have to match the lengths of the arrays above.
    standIn->Next(std::string("nakama.api.") + methods[OneOf(10)], faults[OneOf(7)], 1 + OneOf(3));
  }

  void Act() {
    // Read before the action, which may already change the user; givenUp needs the one to whom the
    // action applied.
    const std::string user = handler->UserId();
    const auto resolver = std::shared_ptr<IAccountConflictResolver>(this, [](auto*) {});
    // Of 20 numbers, 0 to 4 sign out, 5 to 8 link Google, 9 and 10 link an e-mail, 11 and 12
    // change the platform account, 13 deletes, 14 and 15 restart the game and the rest let time
    // pass. Nothing is awaited, so actions overlap.
    const int what = OneOf(20);
    if (what < 5) {
      tasks.push_back(api->TryLogoutAsync({.AllowOrphaningGuestAccount = what < 3}, {}));
      // Only 0 to 2 permit a guest account to be orphaned. After a sign-out with 3 or 4 the
      // account must still be reachable.
      if (what < 3) givenUp.insert(user);
    } else if (what < 9) {
      tasks.push_back(api->LinkOrMergeAccountAsync(NakamaLoginType::GoogleSignIn, resolver, {}));
    } else if (what < 11) {
      tasks.push_back(api->LinkOrMergeEmailAccountAsync(OneOf(2) ? "anna" : "ben", "secret", resolver, {}));
    } else if (what < 13) {
      identity->googleId = OneOf(2) ? "anna" : "ben";
    } else if (what < 14) {
      givenUp.insert(user);
      tasks.push_back(api->DeleteAccountAndSignOutAsync(user, {}));
    } else if (what < 16) {
      Launch();
      Begin();
    } else {
      time.Pass(OneOf(5));
    }
    tasks.push_back(api->InitializeAsync({}));
  }
  void Rest() {
    // The list is emptied before waiting. The tasks hold plain pointers to this player, so they
    // have to end before he does.
    for (const auto& task : std::exchange(tasks, {})) time.WaitFor(task);
    time.Pass(1);
    if (!handler->UserId().empty()) seen.insert(handler->UserId());
  }

  bool HasGoogle(const std::string& user) const {
    return accounts.UserOfGoogle("anna") == user || accounts.UserOfGoogle("ben") == user;
  }
  bool HasEmail(const std::string& user) const {
    return accounts.UserOfEmail("anna") == user || accounts.UserOfEmail("ben") == user;
  }
  // An account counts as reachable if it is signed in now or if Google, e-mail or this device
  // still leads to it.
  bool MayComeBack(const std::string& user) const {
    return user == handler->UserId() || HasGoogle(user) || HasEmail(user) ||
           accounts.UserOf(identity->deviceId) == user;
  }

  std::mt19937 random;
  const std::shared_ptr<MemoryStorage> storage = std::make_shared<MemoryStorage>();
  std::shared_ptr<NakamaApiService> api;
  std::vector<base::AnySharedTask> tasks;
  std::string owner;  // of the stored data
  std::set<std::string> seen, givenUp;
};
}  // namespace

// ACCOUNTS_SEED=12 runs only that game.
TEST(RandomAccounts, NoAccountIsLostOrMixedUp) {
  const char* only = std::getenv("ACCOUNTS_SEED");
  const unsigned first = only ? static_cast<unsigned>(std::atoi(only)) : 1;
  // The variable selects a single seed; otherwise seeds 1 to 10 are played. The trace names the
  // seed of a failure, so that it can be repeated alone.
  for (unsigned seed = first; seed < first + (only ? 1 : 10); ++seed) {
    SCOPED_TRACE(seed);
    Player player(seed);
    for (int i = 0; i < 40; ++i) {
      player.SetFault();
      // The count runs down to 0 inclusive, so OneOf(8) gives one to eight actions per step.
      for (int actions = player.OneOf(8); actions >= 0; --actions) player.Act();
      player.Rest();
      const std::string remembered = player.storage->Flushed(StorageType::Of<LinkedAuthProvidersCache>());
      const bool isLinked = remembered.find("GoogleSignIn") != std::string::npos;
      const bool hasEmail = remembered.find("EmailPassword") != std::string::npos;
      // The remembered logins can only be compared while their owner still exists and is signed
      // in.
      const bool isHere = player.accounts.Has(player.owner) && player.owner == player.handler->UserId();
      // The check goes one way: a remembered login must exist on the server, but one that the
      // cache does not know yet is no error.
      ASSERT_TRUE(!isLinked || !isHere || player.HasGoogle(player.owner)) << "step " << i;
      ASSERT_TRUE(!hasEmail || !isHere || player.HasEmail(player.owner)) << "step " << i;
    }
    for (const std::string& user : player.seen) {
      EXPECT_TRUE(player.givenUp.contains(user) || player.MayComeBack(user)) << user;
    }
  }
}
