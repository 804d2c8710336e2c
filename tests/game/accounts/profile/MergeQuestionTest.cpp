#include "game/accounts/profile/AccountMergePrompt.h"
#include "tests/game/ui/PopupTest.h"

namespace game {
namespace {
using server::AccountConflictChoice;

struct MergeQuestion : PopupTest {};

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

}  // namespace
}  // namespace game
