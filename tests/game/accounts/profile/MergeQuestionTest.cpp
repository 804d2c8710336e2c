#include "game/accounts/profile/AccountMergePrompt.h"
#include "game/accounts/profile/GameAccountConflictResolver.h"
#include "tests/game/ui/PopupTest.h"
#include "tests/server/support/FakeTime.h"

namespace game {
namespace {
using server::AccountConflictChoice;

struct MergeQuestion : PopupTest {
  FakeTime time;
};

// He closes his profile while the server looks for his other account.
TEST_F(MergeQuestion, OutlivesThePopupThatIsJustClosing) {
  AddManager({.popups = {Row("player-profile"), Row("account-merge")}});
  const auto profile = manager->Enqueue("player-profile");
  Run(0.1);
  TestPopup::endsAtOnce = false;
  TestPopup& view = ViewOf(profile);
  profile->Close();
  const auto choosing = AccountMergePrompt().ChooseAsync({}, {});
  Run(0.1);
  EXPECT_FALSE(choosing.HasEnded());
  TestPopup::endsAtOnce = true;
  view.CompleteClose(profile);
  Run(0.1);
  ASSERT_TRUE(manager->Top());
  manager->Top()->Close(AccountConflictChoice::KeepCurrentAccount);
  Run(0.1);
  ASSERT_TRUE(choosing.HasSucceeded());
  EXPECT_EQ(choosing.Result(), AccountConflictChoice::KeepCurrentAccount);
}

TEST_F(MergeQuestion, EndsWithWhoeverHasAsked) {
  AddManager({.popups = {Row("account-merge")}});
  const base::CancellationSource signOut;
  const auto choosing =
      GameAccountConflictResolver(std::make_shared<AccountMergePrompt>()).ResolveAsync({}, signOut.Token());
  Run(0.1);
  ASSERT_TRUE(manager->Top());
  signOut.Cancel();
  time.WaitFor(choosing);
  EXPECT_TRUE(choosing.WasCancelled());
  Run(0.1);
  EXPECT_FALSE(manager->Top());
}

}  // namespace
}  // namespace game
