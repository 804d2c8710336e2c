#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/SharedTask.h"
#include "base/Text.h"
#include "engine/Loop.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextBlock.h"
#include "game/accounts/cloudsave/AccountLoadingPopupView.h"
#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/PoolManager.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/island/LockObject.h"
#include "game/parts/islandcommands/GSUIPanel.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupCatalog.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/adverts/AudioRvButton.h"
#include "game/run/adverts/PlaneModeController.h"
#include "game/run/adverts/UIPanelInsterstitialBreakController.h"
#include "game/run/finish/BonusEndUI.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/DragHint.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/LifeSystemView.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "scenes/Authored.h"
#include "scenes/Popups.h"
#include "scenes/home/sagamap/MapButtons.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/run/adverts/AdvertTemplates.h"
#include "scenes/run/hud/HudTemplates.h"
#include "scenes/run/navbarandclouds/NavBarTemplates.h"
#include "scenes/startup/StartupTemplates.h"
#include "tests/scenes/popups/LayoutCheck.h"

using namespace engine;

namespace {
struct Screen {
  const char* name;
  int width, height;
  float notch;
};
constexpr Screen screens[] = {{"phone", 540, 960, 0}, {"tall", 540, 1200, 60}, {"tablet", 768, 1024, 0}};

void RunFrames(int count) {
  for (int i = 0; i < count; ++i) {
    base::StepTasks(0.05);
    Loop::RunFrame(1.0 / 30);
  }
}
}  // namespace

// Builds the same interface for every screen and language, and checks that everything fits. To save pictures, name a
// folder: PICTURES=/tmp build/dev/tests/test_scenes_popups
static void TryScreens(const std::string& name, const std::function<GameObject&(GameObject& parent)>& build) {
  const char* const folder = std::getenv("PICTURES");
  const std::string table = Files::ReadAsset("texts/Localization.csv");
  for (const Screen& screen : screens) {
    Window::Open("Popups", screen.width, screen.height, true);
    Graphics::Open();
    Graphics::SetDrawing(false);
    Device::PretendInsets({.top = screen.notch});
    for (const std::string& language : game::LocalizationManager::Languages(table)) {
      SCOPED_TRACE(name + " " + screen.name + " " + language);
      Device::Pretend(language, true);
      GameObject& parent = Scenes::Active().AddObject("Test");
      const GameObject& built = build(parent);
      for (const auto& group : built.FindAllBelow<Group>()) group->SetAlpha(1);
      RunFrames(2);
      if (folder) Graphics::SavePicture(base::Format("{}/{}-{}-{}.png", folder, name, screen.name, language));
      EXPECT_THAT(scenes::FindLayoutFaults(built), testing::IsEmpty());
      parent.Destroy();
    }
    Graphics::Close();
    Window::Close();
  }
  EXPECT_EQ(TextBlock::MissingGlyphs(), "");
}

class FitScreens : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    Files::SetPlayerFolder(testing::TempDir() + "screens");
    scenes::AddAll();
  }
  static void TearDownTestSuite() { Loop::Quit(); }
};

TEST_F(FitScreens, Popups) {
  for (const game::PopupDefinition& popup : scenes::Popups().popups) {
    TryScreens(popup.id, [&](GameObject& parent) -> GameObject& {
      GameObject& built = Template::Named(popup.resourcesPath).Copy(parent.Add<Canvas>().SafeArea().Place());
      const auto loading = built.FindBelow<game::AccountLoadingPopupView>();
      EXPECT_TRUE(built.FindBelow<Button>() || (loading && loading->timeoutSeconds > 0))
          << "the player cannot close this popup: it has neither a button nor a time-out";
      return built;
    });
  }
}

TEST_F(FitScreens, QuickTapsAfterAWinDoNotHitTheVideoButton) {
  TryScreens("climb", [](GameObject& parent) -> GameObject& {
    GameObject& screen = parent.Add<Canvas>().SafeArea().Object();
    // returns the lower and upper edge of the button
    const auto build = [&](const char* popup, std::string_view name) {
      GameObject& built = Template::Named(popup).Copy(screen.Place());
      RunFrames(1);
      base::Vec2 edges;
      for (const auto& button : built.FindAllBelow<Button>()) {
        const Rect& area = button->Area();
        if (button->Object().Name() == name) edges = {area.ToCanvas({}).y, area.ToCanvas(area.Size()).y};
      }
      built.SetActive(false);
      return edges;
    };
    const base::Vec2 next = build(game::GamePopupRequests::WinFlow, "Next"),
                     video = build(game::GamePopupRequests::LeagueLeaderboard, "Climb again");
    EXPECT_GT(next.y, next.x);
    EXPECT_LE(next.y, video.x);
    return screen;
  });
}

// With everything that a signed-in player can see at once, and the longest texts.
TEST_F(FitScreens, ProfileOfAPlayerWithAnAccount) {
  TryScreens("account", [](GameObject& parent) -> GameObject& {
    GameObject& popup =
        Template::Named(game::GamePopupRequests::PlayerProfile).Copy(parent.Add<Canvas>().SafeArea().Place());
    const base::Ref<game::PlayerProfileAccountSection> account = popup.FindBelow<game::PlayerProfileAccountSection>();
    std::string longest;
    for (const char* text : {"SAVED_GOOGLE", "SAVED_APPLE", "RETRY", "NOT_SUPPORTED", "RESTART", "FAILED",
                             "NO_PROGRESS", "NOT_SAVED", "STILL_SIGNED_IN", "NOT_DELETED", "GUEST"}) {
      const std::string said = game::LocalizationManager::GetString(std::string("ACCOUNT_") + text);
      if (said.size() > longest.size()) longest = said;
    }
    account->status->SetText(longest);
    account->googleLabel->SetText(game::LocalizationManager::GetString("ACCOUNT_SIGN_OUT"));
    account->userIdLabel->SetText("ID 01a2a50b-3f1b-79f6-9062-83ac4e6b1806");
    account->statusRow->SetActive(true);
    for (const auto& button : {account->googleButton, account->deleteButton, account->userIdRow}) {
      button->Object().SetActive(true);
    }
    return popup;
  });
}

static void AddHud(GameObject& parent) {
  parent.AddChild("Pools").Add<game::PoolManager>();
  parent.SetActive(false);
  scenes::AddRunHud(parent, nullptr);
  parent.SetActive(true);
}

TEST_F(FitScreens, HudOfARun) {
  TryScreens("hud", [](GameObject& parent) -> GameObject& {
    AddHud(parent);
    const base::Ref<game::LifeSystemView> lives = parent.FindBelow<game::LifeSystemView>();
    for (const auto& heart : lives->hearts) heart->Object().SetActive(true);
    lives->groupUI->SetActive(true);
    return parent;
  });
}

TEST_F(FitScreens, HudBeforeARun) {
  TryScreens("start", [](GameObject& parent) -> GameObject& {
    AddHud(parent);
    const base::Ref<game::UI> ui = parent.Get<game::UI>();
    for (const auto& button : {ui->soundButton, ui->moreButton, ui->gdprButton}) button->Object().SetActive(true);
    parent.FindBelow<game::AudioRvButton>()->buttonObject->SetActive(true);
    ui->preStartScreen->Object().SetActive(true);
    parent.FindBelow<game::BonusEndUI>()->Object().SetActive(false);
    return parent;
  });
}

TEST_F(FitScreens, TheFirstLessonStaysAboveAnEarlyMission) {
  const game::ConfigOverride early(game::SingularMissionsConfig{.FirstTimeAppearLevel = 1});
  GameObject& parent = Scenes::Active().AddObject("Test");
  AddHud(parent);
  const Rect& lesson = parent.FindBelow<game::DragHint>()->group->FindBelow<Label>()->Area();
  const base::Ref<Rect> mission = parent.FindBelow<game::SingularMissionProgressView>()->Get<Rect>();
  EXPECT_GE(lesson.ToCanvas({}).y, mission->ToCanvas(mission->Size()).y);
  parent.Destroy();
}

TEST_F(FitScreens, NavigationBar) {
  const game::ConfigOverride world(game::VortelWorldMapConfig{.IsWorldMapEnabled = true, .worldMapUnlockLevel = 40});
  const game::ConfigOverride master(game::VortelMasterConfig{.IsMasterEnabled = true});
  const game::ConfigOverride noBanner(game::VortelMasterADConfig{.IsMasterBannerEnabled = false});
  TryScreens("bar", [](GameObject& parent) -> GameObject& {
    parent.SetActive(false);
    scenes::AddNavBar(parent, true);
    parent.SetActive(true);
    RunFrames(20);
    parent.FindAllBelow<game::LockObject>().back()->OnLock();
    return parent;
  });
}

// All panels except the long lists.
TEST_F(FitScreens, SecondMode) {
  game::PlayerInfo::Instance().ResetAllData();
  for (const std::string shown :
       {"PanelMenu", "PanelBase", "PanelAttack", "PanelAttackRV", "PanelSteal", "PanelStealRV", "PanelOpponent",
        "PanelTimeline", "PanelCollectionEventSagaPopup", "PanelCollectionEventClassicPopup", "PanelSymbolRewards"}) {
    TryScreens(shown, [&](GameObject& parent) -> GameObject& {
      parent.SetActive(false);
      Rect& panels = parent.Add<Canvas>().Area();
      scenes::AddMasterPanels(panels);
      scenes::AddEventPopupOnMap(panels);
      base::Ref<game::GSUIPanel> panel;
      for (const auto& other : parent.FindAllBelow<game::GSUIPanel>()) {
        other->Object().SetActive(other->Object().Name() == shown);
        if (other->Object().IsActive()) panel = other;
      }
      parent.SetActive(true);
      panel->controller->Init({});
      RunFrames(60);  // until all animations have ended
      return panel->Object();
    });
  }
}

TEST_F(FitScreens, HomeScreenAndItsOverlays) {
  TryScreens("home", [](GameObject& parent) -> GameObject& {
    GameObject& sleeping = parent.AddChild("Map");
    sleeping.SetActive(false);
    scenes::AddMapButtons(parent, sleeping.Add<game::SagaMapView>(), sleeping.Add<game::SceneLoader>());
    return parent;
  });
  TryScreens("offline", [](GameObject& parent) -> GameObject& {
    GameObject& sleeping = parent.AddChild("Gate");
    sleeping.SetActive(false);
    game::PlaneModeController& gate = sleeping.Add<game::PlaneModeController>();
    scenes::AddOfflinePopup(parent, gate);
    gate.ShowTexts({});
    return parent;
  });
  TryScreens("break", [](GameObject& parent) -> GameObject& {
    scenes::AddBreakPanel(parent);
    parent.FindBelow<game::UIPanelInsterstitialBreakController>()->Object().SetActive(true);
    return parent;
  });
}
