// A player links a login on a second phone, where it belongs to the account of the first phone. Whatever the player
// chooses, and whenever the connection fails, no wanted account is lost.
#include <gtest/gtest.h>

#include "sdk/core/MorvikTevlaServices.h"
#include "tests/server/support/TestPhone.h"

using namespace server;

namespace {
using Choice = AccountConflictChoice;
using Status = LinkOrMergeStatus;

// Answers for the player: every conflict gets the same fixed choice, and every request for an
// e-mail code gets "1234". It also records which two accounts the conflict named, so that a test
// can compare them.
class Player : public IAccountConflictResolver, public IEmailCodeVerifier {
 public:
  explicit Player(Choice choice) : choice_(choice) {}
  base::SharedTask<Choice> ResolveAsync(AccountConflict conflict, base::CancellationToken token) override {
    // Settled hands over a failed preview as a value instead of an exception. The choice is
    // therefore still returned when the connection breaks during the preview, and shown then stays
    // empty.
    const auto looking = co_await base::Settled(conflict.PreviewIncomingAsync(token));
    if (looking.HasSucceeded()) shown = looking.Result().UserId;
    current = conflict.Current.UserId;
    co_return choice_;
  }
  base::SharedTask<std::string> GetVerificationCodeAsync(std::string, base::CancellationToken) override {
    co_return "1234";
  }
  std::string current, shown;

 private:
  const Choice choice_;
};

// The link is a plain function pointer, which lets the table below be constexpr; its lambdas
// capture nothing and so convert to it.
struct Login {
  const char* name;
  base::SharedTask<LinkOrMergeResult> (*link)(INakamaApiService& api, INakamaApiService::Conflicts player);
};
// The first entry has a special role: the fault test recognises it by its address and runs more
// calls and faults with it than with the others.
constexpr Login logins[] = {
    {"Google",
     [](auto& api, auto player) { return api.LinkOrMergeAccountAsync(NakamaLoginType::GoogleSignIn, player); }},
    {"e-mail with a password",
     [](auto& api, auto player) { return api.LinkOrMergeEmailAccountAsync("anna@example.com", "secret", player); }},
    {"e-mail with a code",
     [](auto& api, auto player) { return api.LinkOrMergeEmailAccountWithCodeAsync("anna@example.com", player); }}};

// Builds the conflict in its constructor. The first account links the login while nobody owns it,
// then a new device identity gets a second account. The next Link() therefore meets a login that
// belongs to the first account.
struct SecondPhone : TestPhone {
  SecondPhone(const Login& with, Choice choice) : login(with), player(std::make_shared<Player>(choice)) {
    sdk::MorvikTevlaServices::Add<IEmailCodeVerifier>(player);
    identity->googleId = "anna";
    Finish(api->InitializeAsync({}));
    first = api->UserId();
    EXPECT_EQ(Link().Status, Status::Linked);
    TakeAnother("second");
    Finish(api->InitializeAsync({}));
    second = api->UserId();
  }
  // The registry is static and outlives this object, so the verifier is removed before the next
  // phone registers its own.
  ~SecondPhone() { sdk::MorvikTevlaServices::Clear(); }

  LinkOrMergeResult Link() { return Finish(login.link(*api, player)); }

  // Checks both accounts and both devices. After KeepCurrentAccount the first account is gone and
  // both devices lead to the second; after SwitchToIncomingAccount it is the reverse. After Abort
  // both accounts exist and each device keeps its own.
  void ExpectEnd(Choice choice) {
    const std::string stays = choice == Choice::SwitchToIncomingAccount ? first : second;
    EXPECT_EQ(api->UserId(), stays);
    // Asks the server as well, so the session in use must really belong to the account that the
    // client reports.
    EXPECT_EQ(Finish(server->GetClient<IAccountClient>()->GetAccountAsync()).User->Id, stays);
    EXPECT_EQ(accounts.Has(first), choice != Choice::KeepCurrentAccount);
    EXPECT_EQ(accounts.Has(second), choice != Choice::SwitchToIncomingAccount);
    EXPECT_EQ(accounts.UserOf("device"), choice == Choice::Abort ? first : stays);
    EXPECT_EQ(accounts.UserOf("second"), stays);
  }

  // Only a reference, so the login must outlive the phone; the entries of the static table do.
  const Login& login;
  const std::shared_ptr<Player> player;
  std::string first, second;  // the players of the two phones
};

TEST(LinkOrMerge, TheGameDecidesWhichAccountIsKept) {
  for (const Login& login : logins) {
    for (const Choice choice : {Choice::KeepCurrentAccount, Choice::SwitchToIncomingAccount, Choice::Abort}) {
      SCOPED_TRACE(testing::Message() << login.name << ", choice " << static_cast<int>(choice));
      SecondPhone phone(login, choice);
      const LinkOrMergeResult result = phone.Link();
      EXPECT_EQ(result.Status, choice == Choice::Abort ? Status::Aborted : Status::Merged) << result.ErrorMessage;
      EXPECT_EQ(result.Choice, choice);
      EXPECT_EQ(phone.player->current, phone.second);
      EXPECT_EQ(phone.player->shown, phone.first);
      phone.ExpectEnd(choice);
      // After a merge the login belongs to the account in use, so linking again meets no conflict.
      // After Abort it would meet the same one again.
      if (choice != Choice::Abort) EXPECT_EQ(phone.Link().Status, Status::Linked);
    }
  }
}

// The calls of a whole conflict, each with the number of earlier calls of the same method.
std::vector<std::pair<std::string, int>> CallsOf(const Login& login, Choice choice) {
  SecondPhone phone(login, choice);
  // Leaves out the calls of the constructor, because the fault test sets its faults only after the
  // constructor has run.
  const std::size_t before = phone.standIn->WasAsked().size();
  phone.Link();
  const auto asked = phone.standIn->WasAsked();
  std::vector<std::pair<std::string, int>> calls;
  std::map<std::string, int> counts;
  // For the calls A, B, A this gives (A, 0), (B, 0), (A, 1).
  for (std::size_t i = before; i < asked.size(); ++i) calls.emplace_back(asked[i].method, counts[asked[i].method]++);
  return calls;
}

TEST(LinkOrMerge, NoAccountIsLostIfTheConnectionBreaksAtAnyCall) {
  const base::LogCapture log;
  for (const Login& login : logins) {
    for (const Choice choice : {Choice::KeepCurrentAccount, Choice::SwitchToIncomingAccount, Choice::Abort}) {
      // A run without faults supplies the list, so each call of the conflict gets its turn to
      // break.
      for (const auto& [method, before] : CallsOf(login, choice)) {
        if (method.ends_with("OnSessionInit") && &login != logins) continue;  // repeated for a second
        std::vector<Fault> faults{Fault::Refuse(StatusCode::Unavailable), Fault::Cut(), Fault::Late(0.01)};
        if (&login == logins) faults.insert(faults.end(), {Fault::Twice(), Fault::Silence()});
        for (const Fault& fault : faults) {
          SCOPED_TRACE(testing::Message() << login.name << ", choice " << static_cast<int>(choice) << ", " << method
                                          << " " << before << ", fault " << static_cast<int>(fault.kind));
          // Each fault needs a new phone, since a merge removes one of the two accounts.
          SecondPhone phone(login, choice);
          // Lets the earlier calls of this method pass, so that the fault queued next hits the
          // intended one. With before at 1, the second call fails; with 0, the first.
          phone.standIn->Next(method, {}, before);
          phone.standIn->Next(method, fault);
          const LinkOrMergeResult result = phone.Link();
          phone.standIn->CalmDown();
          if (method.ends_with("MergeAccount")) EXPECT_EQ(result.Status, Status::Merged);  // known in the end
          // Gives the delayed call time to arrive before the accounts are checked.
          if (fault.kind == Fault::Kind::Late) phone.Finish(base::Delay(20));
          // A failure is allowed, but a second try without faults must get through, and the same
          // end is then expected as after a success at once.
          if (result.Status == Status::Failed) EXPECT_NE(phone.Link().Status, Status::Failed);
          phone.ExpectEnd(choice);
        }
      }
    }
  }
}
}  // namespace
