#include "engine/platform/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/accounts/linkanddelete/AccountDeleteConfirmPopupView.h"
#include "game/accounts/linkanddelete/AccountMergePopupView.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "scenes/PopupTemplates.h"
#include "server/core/session/AccountConflict.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {

class AccountMerge : public PopupTest {
 protected:
  AccountMerge() {
    static const bool known = [] {
      Templates templates;
      scenes::AddAccountPopups(templates);
      return true;
    }();
    EXPECT_TRUE(known);
    const auto row = [](const char* id) { return PopupDefinition{.id = id, .resourcesPath = id}; };
    AddManager({.popups = {row(AccountMergePrompt::PopupId), row(GamePopupRequests::AccountReplace)}});
  }
  void Press(const Ref<Button>& button) {
    button->Clicked.Raise();
    Run(1);
  }
  // Shows the popup and returns its texts.
  std::string Show(const AccountMergePopupData& data) {
    const auto popup = manager->Enqueue(AccountMergePrompt::PopupId, data);
    Run(1);
    std::string all;
    for (const auto& seen : Interface::WhatIsSeen()) all += seen.text + ";";
    popup->Close();
    Run(1);
    return all;
  }
};

TEST_F(AccountMerge, TheDateHasTheFormatOfThePlayersCountry) {
  const auto played = Date::Parse("2026-04-03 12:00");
  const std::pair<const char*, const char*> cases[] = {
      {"en_US", " 4/3/2026;"},   {"en_GB", " 03/04/2026;"}, {"de_CH", " 03.04.2026;"},    {"nb_NO", " 03.04.2026;"},
      {"es_MX", " 3/4/2026;"},   {"fr_FR", " 03/04/2026;"}, {"fr_CA", " 2026-04-03;"},    {"ja_JP", " 2026/04/03;"},
      {"pt_BR", " 03/04/2026;"}, {"zh_TW", " 2026/4/3;"},   {"hu_HU", " 2026. 04. 03.;"}, {"fil_PH", " 4/3/2026;"},
  };
  for (const auto& [place, date] : cases) {
    Device::Pretend(place, true);
    EXPECT_THAT(Show({12, 30, played}), testing::HasSubstr(date)) << place;
  }
}

TEST_F(AccountMerge, UnknownValuesAreShownAsUnknown) {
  Device::Pretend("en", true);
  const std::string seen = Show({.CurrentLevel = 12});
  EXPECT_THAT(seen, testing::HasSubstr("12;"));
  EXPECT_THAT(seen, testing::HasSubstr("?;"));
  EXPECT_THAT(seen, testing::Not(testing::HasSubstr("LAST PLAYED")));
}

TEST_F(AccountMerge, OnlyTheAccountWithMoreProgressGlows) {
  const struct {
    int current, incoming;
    bool currentGlows, incomingGlows;
  } cases[] = {{12, 30, false, true}, {30, 12, true, false}, {30, 30, false, false}, {30, 0, false, false}};
  for (const auto& [current, incoming, currentGlows, incomingGlows] : cases) {
    SCOPED_TRACE(Format("{} {}", current, incoming));
    const auto popup = manager->Enqueue(AccountMergePrompt::PopupId, AccountMergePopupData{current, incoming});
    Run(0.5);
    const Ref<AccountMergePopupView> view = First<AccountMergePopupView>();
    ASSERT_TRUE(view);
    for (const auto& [glow, glows] :
         {std::pair(view->currentGlow, currentGlows), {view->incomingGlow, incomingGlows}}) {
      EXPECT_EQ(glow->IsAwake(), glows);
      if (glows) EXPECT_GT(glow->Place().Scale().x, 1) << "the glow must pulse";
    }
    popup->Close();
    Run(1);
  }
}

TEST_F(AccountMerge, OnlyASecondYesDeletesProgressThatIsFurther) {
  using View = AccountMergePopupView;
  using enum server::AccountConflictChoice;
  const struct {
    AccountMergePopupData data;
    Ref<Button> View::* button;
    const char* loss;
    server::AccountConflictChoice choice;
  } cases[] = {
      {{.CurrentLevel = 6, .IncomingLevel = 129, .DeletesIncoming = true},
       &View::keepCurrentButton,
       "Level 129 in the account",
       KeepCurrentAccount},
      {{.CurrentLevel = 31, .IncomingLevel = 18, .DeletesCurrent = true},
       &View::useIncomingButton,
       "Level 31 on this device",
       SwitchToIncomingAccount},
  };
  using Question = AccountDeleteConfirmPopupView;
  const std::function<void(Question&)> refusals[] = {
      [this](Question& question) { Press(question.cancelButton); },
      [this](Question& question) { Press(question.backgroundButton); },
      [](Question& question) { question.OnBackKey(); },
  };
  for (const auto& [data, button, loss, choice] : cases) {
    const auto popup = manager->Enqueue(AccountMergePrompt::PopupId, data);
    Run(1);
    const Ref<Button> tapped = *First<View>().*button;
    for (const auto& refuse : refusals) {
      Press(tapped);
      ASSERT_TRUE(First<Question>());
      EXPECT_THAT(First<Question>()->text->Text(), testing::HasSubstr(loss));
      refuse(*First<Question>());
      Run(1);
      EXPECT_EQ(manager->Top(), popup) << "the player must be able to choose again";
    }
    Press(tapped);
    Press(First<Question>()->deleteButton);
    ASSERT_TRUE(popup->IsCompleted());
    EXPECT_EQ(std::any_cast<server::AccountConflictChoice>(popup->Result), choice);
    Run(1);
  }
}

TEST_F(AccountMerge, TheSecondQuestionEndsWithTheMerge) {
  const base::CancellationSource signOut;
  const auto choosing = AccountMergePrompt::ShowPopupAsync({.DeletesIncoming = true}, signOut.Token());
  Run(1);
  Press(First<AccountMergePopupView>()->keepCurrentButton);
  ASSERT_TRUE(First<AccountDeleteConfirmPopupView>());
  signOut.Cancel();
  Run(1);
  EXPECT_TRUE(choosing.WasCancelled());
  EXPECT_FALSE(manager->Top());
}

}  // namespace
}  // namespace game
