#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Rect.h"
#include "game/accounts/cloudsave/AccountLoadingPopupData.h"
#include "game/accounts/cloudsave/AccountLoadingPopupView.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/accounts/cloudsave/RestartRequired.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "scenes/PopupTemplates.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {
using testing::HasSubstr;

class AccountLoading : public PopupTest {
 protected:
  AccountLoading() {
    Device::Pretend("en", true);
    static const bool known = [] {
      Templates templates;
      scenes::AddAccountLoadingPopup(templates);
      templates.Add("Bare loading popup", [](GameObject& object) {
        auto& view = object.Add<AccountLoadingPopupView>();
        view.track = object.Add<Rect>().AddPanel("Bar", Layout::Fill()).AddPanel("Track", Layout::Fill());
        view.fill = view.track->AddPanel("Fill", Layout::Fill());
      });
      return true;
    }();
    EXPECT_TRUE(known);
    AddManager({.popups = {{.id = "account-loading", .resourcesPath = GamePopupRequests::AccountLoading},
                           Row("other"),
                           {.id = "bare", .resourcesPath = "Bare loading popup"}}});
  }
  static std::string Seen() {
    std::string all;
    for (const auto& seen : Interface::WhatIsSeen()) all += seen.name + " " + seen.text + ";";
    return all;
  }
  static bool Answer(const PopupManager::Request& popup) { return std::any_cast<bool>(popup->Result); }
};

TEST_F(AccountLoading, WaitsForTheProgressOfTheAccount) {
  const auto early = manager->Enqueue("account-loading");
  Run(2);
  EXPECT_THAT(Seen(), HasSubstr("Loading your progress"));
  CloudSaveSync::Restored.Raise();
  Run(2);
  ASSERT_TRUE(early->IsCompleted());
  EXPECT_TRUE(Answer(early));
  const auto late = manager->Enqueue("account-loading", std::string("not its data"));
  Run(29);
  Clock::StandStill(30);  // the player touches nothing
  EXPECT_FALSE(late->IsCompleted());
  Run(3);
  ASSERT_TRUE(late->IsCompleted());
  EXPECT_FALSE(Answer(late));
}

TEST_F(AccountLoading, WithCustomTextsItStaysUntilItIsClosed) {
  const auto popup = manager->Enqueue("account-loading", AccountLoadingPopupData{.Message = "WAIT", .Title = "SOON"});
  Run(90);
  EXPECT_THAT(Seen(), HasSubstr("SOON"));
  EXPECT_THAT(Seen(), HasSubstr("WAIT"));
  CloudSaveSync::Restored.Raise();
  EXPECT_FALSE(popup->IsCompleted());
}

TEST_F(AccountLoading, WorksWithoutTexts) {
  const auto popup = manager->Enqueue("bare", AccountLoadingPopupData{.Message = "WAIT", .ShowProgress = false});
  Run(1);
  ASSERT_EQ(popup->State, PopupState::Open);
  const auto& view = dynamic_cast<AccountLoadingPopupView&>(*popup->Instance->View);
  EXPECT_FALSE(view.track->Place().Parent()->Object().IsActive());
  manager->Close(popup);
  Run(1);
  const auto swept = manager->Enqueue("bare", AccountLoadingPopupData{.Message = "WAIT"});
  Run(0.05);
  ASSERT_TRUE(swept->Instance);
  const auto& again = dynamic_cast<AccountLoadingPopupView&>(*swept->Instance->View);
  EXPECT_LT(again.fill->Position().x, -again.track->Size().x / 2) << "the moving light must start outside the track";
}

TEST_F(AccountLoading, TheRestartMessageReappearsUntilTheRestart) {
  const auto other = manager->Enqueue("other");
  Run(0.1);
  RestartRequired::Show(RestartReason::AccountDeleted);
  RestartRequired::Show(RestartReason::ProgressRestored);
  Run(1);
  EXPECT_THAT(Seen(), HasSubstr("ACCOUNT DELETED"));
  EXPECT_THAT(Seen(), HasSubstr("CLOSE AND REOPEN THE GAME\nTO START FRESH"));
  manager->ClearAll(true);
  Run(1.5);
  EXPECT_THAT(Seen(), HasSubstr("ACCOUNT DELETED"));

  RestartRequired::ResetStatics();
  EXPECT_FALSE(RestartRequired::IsRequired());
  manager->ClearAll(true);
  Run(1.5);
  EXPECT_THAT(Seen(), testing::Not(HasSubstr("ACCOUNT DELETED")));
}

}  // namespace
}  // namespace game
