#include "base/Time.h"
#include "engine/platform/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/TweenAnimation.h"
#include "game/home/greetings/AppRater.h"
#include "game/home/greetings/SagaMapStartupEvents.h"
#include "game/home/greetings/SurveyPopupState.h"
#include "game/home/greetings/SurveyPopupView.h"
#include "game/home/settings/SettingsSimpler.h"
#include "game/home/settings/SimplerPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/sound/SoundController.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/save/PrefsDates.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

using Settings = KitTest;

TEST_F(Settings, TheSupportMailHasThePlayersId) {
  const std::string mail = SettingsSimpler::SupportMail();
  EXPECT_TRUE(mail.starts_with("mailto:")) << mail;
  EXPECT_NE(mail.find("subject=Spin%20Drop%20Support%20Request&body="), std::string::npos) << mail;
  EXPECT_NE(mail.find("Player%20ID%3A%20" + sdk::AnalyticsUserIdHelper::GetUserId() + "%0ACo%3A%20"), std::string::npos)
      << "a player without an account must have an empty account id: " << mail;
}

TEST_F(Settings, TheSupportMailHasThePlayersLanguage) {
  const std::pair<const char*, const char*> cases[] = {
      {"fi_FI", "%20Finnish%0A"}, {"nb_NO", "%20Norwegian%0A"}, {"iw_IL", "%20Hebrew%0A"}, {"fil_PH", "%20fil_PH%0A"}};
  for (const auto& [locale, name] : cases) {
    Device::Pretend(locale, true);
    EXPECT_NE(SettingsSimpler::SupportMail().find(name), std::string::npos) << SettingsSimpler::SupportMail();
  }
  Device::Pretend("en", true);
}

TEST_F(Settings, ThePanelOpensWithoutAnyOfItsParts) {
  GameObject& object = AddObject("Settings");
  SettingsSimpler& settings = object.Add<SettingsSimpler>();
  settings.Initialize(object.Add<PopupView>());
  settings.Prepare();
  bool isOpen = false;
  settings.Open([&] { isOpen = true; });
  Run(0.6);
  EXPECT_TRUE(isOpen);
}

TEST_F(Settings, TheCloseButtonIsEnabledOnceThePanelIsOpen) {
  Rect& panel = AddObject("Settings").Add<Canvas>().Area();
  SettingsSimpler& settings = panel.Object().Add<SettingsSimpler>();
  settings.closeButton = panel.AddChild<Button>("Close", {});
  settings.closeButton->SetInteractable(false);
  settings.Open([] {});
  Run(0.4);
  EXPECT_FALSE(settings.closeButton->IsInteractable());
  Run(0.2);
  EXPECT_TRUE(settings.closeButton->IsInteractable());
}

TEST_F(Settings, HiddenSwitchesLeaveNoGap) {
  GameObject& object = AddObject("Settings");
  Rect& panel = object.Add<Rect>();
  panel.SetSize({900, 700});
  SettingsSimpler& settings = object.Add<SettingsSimpler>();
  settings.soundRow = panel.AddPanel("Sound", Layout::Top({800, 100}, 100));
  settings.hapticsRow = panel.AddPanel("Vibration", Layout::Top({800, 100}, 250));
  settings.Initialize(object.Add<PopupView>());
  struct Case {
    bool hasSound, hasHaptics;
    float height, hapticsAt;
  };
  for (const Case& one : {Case{false, true, 550, -100}, Case{true, false, 550, -250}, Case{false, false, 400, -100},
                          Case{true, true, 700, -250}}) {
    const ConfigOverride sound(SoundConfig{.IsEnabled = one.hasSound});
    const ConfigOverride haptics(HapticConfig{.IsEnabled = one.hasHaptics});
    settings.Prepare();
    EXPECT_EQ(panel.GetLayout().size.y, one.height);
    EXPECT_EQ(settings.hapticsRow->Position().y, one.hapticsAt);
  }
}

TEST_F(Settings, AHiddenSoundSwitchIsShownIfThePlayerHasMutedTheGame) {
  SettingsSimpler& settings = AddObject("Settings").Add<SettingsSimpler>();
  settings.soundRow = AddObject("Sound").Add<Rect>();
  for (const bool isOnAtFirst : {true, false}) {
    const ConfigOverride sound(SoundConfig{.IsEnabled = false, .IsOn = isOnAtFirst});
    for (const bool isOn : {true, false}) {
      SoundController::SetSoundEnabled(isOn);
      settings.Prepare();
      EXPECT_EQ(settings.soundRow->Object().IsActive(), isOnAtFirst && !isOn);
    }
  }
}

TEST_F(Settings, DestroyingTheOpenPanelEndsThePause) {
  GameObject& object = AddObject("Settings");
  SimplerPopupView& view = object.Add<SimplerPopupView>();
  view.settings = object.Add<SettingsSimpler>();
  view.Initialize();
  view.OnOpen(nullptr);
  EXPECT_TRUE(GamePause::IsHeld());
  object.Destroy();
  EXPECT_FALSE(GamePause::IsHeld());
}

TEST_F(Settings, ThePauseEndsWhenTheLastPanelHasClosed) {
  const auto open = [] {
    GameObject& object = AddObject("Settings");
    SimplerPopupView& view = object.Add<SimplerPopupView>();
    view.settings = object.Add<SettingsSimpler>();
    view.Initialize();
    view.OnOpen(nullptr);
    return Ref<SimplerPopupView>(view);
  };
  const Ref<SimplerPopupView> below = open(), above = open();
  above->OnRelease(PopupCompletion::Closed);
  above->Object().Destroy();  // it no longer held the pause
  EXPECT_TRUE(GamePause::IsHeld());
  below->OnRelease(PopupCompletion::Closed);
  EXPECT_FALSE(GamePause::IsHeld());
}

// ---- the phone's rating sheet ----

TEST_F(Settings, ARatingIsRequestedOnceAfterEnoughGames) {
  const ConfigOverride config(KWZAppRatingConfig{.OverrideMorvikTevlaSettings = true, .MinimumGamesPlayed = 2});
  GameObject& map = AddObject("Map");
  SceneLoader& flow = map.Add<SceneLoader>();
  AppRater& rater = map.Add<AppRater>();
  map.Add<AppRatingManager>();
  Run(0.02);
  for (const int games : {1, 2, 3}) {
    const LogCapture log;
    sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
    flow.sagaMapShowed.Raise();
    EXPECT_FALSE(log.Has("would ask for a rating")) << "the player has won nothing since the last visit";
    rater.LevelWon();
    Preferences::Set(PlayerPrefsKeys::VORTEL_FAILS_COUNT, int{games == 2});  // lost the next level
    flow.sagaMapShowed.Raise();
    EXPECT_EQ(log.Has("would ask for a rating"), games == 3);
  }
  LevelBreak::End();
}

TEST_F(Settings, NoRatingIsRequestedOverAnotherGreeting) {
  GameObject& map = AddObject("Map");
  SceneLoader& flow = map.Add<SceneLoader>();
  AppRater& rater = map.Add<AppRater>();
  rater.minimumGamesPlayed = 0;
  using enum LevelBreak::Screen;
  LevelBreak::atHome = {{SecondMode, 0, NavBarManager::IsMasterNew}, {Rating}};
  Run(0.02);
  const ConfigOverride master(VortelMasterConfig{.IsMasterEnabled = true, .masterUnlockLevel = 0});
  for (const bool isNew : {true, false}) {
    const LogCapture log;
    Preferences::Set(PlayerPrefsKeys::MASTER_POPUP_SHOWED, int{!isNew});
    rater.LevelWon();
    flow.sagaMapShowed.Raise();
    EXPECT_EQ(log.Has("would ask for a rating"), !isNew);
    EXPECT_EQ(LevelBreak::HasSeen(Rating), !isNew) << "other screens wait for a later level";
  }
  LevelBreak::End();
  LevelBreak::atHome.clear();
}

// ---- the survey ----

class Survey : public KitTest {
 protected:
  Survey() {
    PlayerTurn::Next();
    PopupCatalog catalog;
    catalog.popups = {{.id = "survey", .resourcesPath = "Survey popup"}};
    AddObject("Popups").Add<PopupManager>().Initialize(catalog);
  }
  ~Survey() override { PlayerTurn::Next(); }
  bool IsDue() { return AddObject("Greeting").Add<ShowSurveyPopupSagaMapStartupEvent>().ShouldTrigger(); }
  static int Session() { return sdk::AnalyticsSessionManager::Instance().SessionInfo().count; }
  static void SetLevel(int level) { Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, level); }
  const ConfigOverride<VTL_SurveyPopup> config_{{.enabled = true, .sessionInterval = 2, .levelThreshold = 7}};
};

TEST_F(Survey, StartsAtItsLevel) {
  SetLevel(6);
  EXPECT_FALSE(IsDue());
  SetLevel(7);
  EXPECT_TRUE(IsDue());
  const ConfigOverride off(VTL_SurveyPopup{.enabled = false});
  EXPECT_FALSE(IsDue());
}

TEST_F(Survey, IsRepeatedOnceSomeSessionsLater) {
  SetLevel(7);
  SurveyPopupState::MarkShown(Session() - 1);
  EXPECT_FALSE(IsDue()) << "the survey must not come back so early";
  Preferences::DeleteAll();
  SetLevel(7);
  SurveyPopupState::MarkShown(Session() - 2);
  EXPECT_FALSE(IsDue()) << "the survey must not appear in the middle of a session";
  PlayerTurn::Next();
  EXPECT_TRUE(IsDue());
  SurveyPopupState::MarkShown(Session());
  PlayerTurn::Next();
  EXPECT_FALSE(IsDue()) << "the survey must not appear a third time";
}

TEST_F(Survey, IsNotRepeatedImmediatelyOnAnotherPhone) {
  Preferences::Set("MORVIK_ANALYTICS_SESSION_COUNT", 7);
  sdk::AnalyticsSessionManager::Instance().Init(300);
  Preferences::Set(SurveyPopupState::SHOWN_COUNT_KEY, 1);  // the synced save contains only this count
  EXPECT_FALSE(IsDue());
  EXPECT_EQ(SurveyPopupState::FirstShownSession(), Session());
}

TEST_F(Survey, CountsOnceWhenTheMapIsShownAgainBeforeItOpens) {
  SetLevel(7);
  auto& greeting = AddObject("Greeting").Add<ShowSurveyPopupSagaMapStartupEvent>();
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(greeting.ShouldTrigger());
    greeting.StartRoutine(greeting.Trigger());
  }
  GamePopupRequests::Show(GamePopupRequests::Survey)->NotifyOpened();
  EXPECT_EQ(SurveyPopupState::ShownCount(), 1);
}

TEST_F(Survey, IsNotShownAgainAfterAnAnswer) {
  SetLevel(7);
  SurveyPopupState::MarkTaken();
  EXPECT_FALSE(IsDue());
}

TEST_F(Survey, ItsDecorationsMoveWhileItIsOpen) {
  Rect& panel = AddObject("Survey").Add<Canvas>().Area();
  SurveyPopupView& view = panel.Object().Add<SurveyPopupView>();
  view.panel = panel;
  view.okButton = panel.AddChild<Button>("Ok", {});
  view.okButton->SetInteractable(false);
  view.maybeLaterButton = panel.AddChild<Button>("Later", {});
  view.maybeLaterGroup = panel.AddChild<Group>("Later", {});
  float turned = 0;
  panel.AddPanel("Star", {}).Object().Add<TweenAnimation>().show = [&](float part) { turned = part; };
  view.Initialize();
  view.OnOpen(nullptr);
  Run(0.3);
  EXPECT_GT(turned, 0);
  EXPECT_FALSE(view.okButton->IsInteractable());
  Run(0.3);
  EXPECT_TRUE(view.okButton->IsInteractable())
      << "the button must become usable after the delay, even if its template is disabled";
  view.Release(PopupCompletion::Closed);
  EXPECT_EQ(turned, 0);
}

TEST_F(Survey, OpensWithMissingParts) {
  const LogCapture log;
  SurveyPopupView& view = AddObject("Survey").Add<SurveyPopupView>();
  view.Initialize();
  view.OnOpen(nullptr);
  Run(2);
  view.OnBackKey();
  view.Release(PopupCompletion::Closed);
  EXPECT_EQ(log.text, "");
}

// ---- our other games ----

TEST_F(Settings, OtherGamesAreShownAtIntervals) {
  PopupCatalog catalog;
  catalog.popups = {{.id = "arcade-cross-promo", .resourcesPath = "Cross-promo popup"}};
  AddObject("Popups").Add<PopupManager>().Initialize(catalog);
  auto& greeting = AddObject("Greeting").Add<ShowArcadeCrossPromoSagaMapStartupEvent>();
  const int session = sdk::AnalyticsSessionManager::Instance().SessionInfo().count;
  const ArcadeCrossPromoConfig usual{
      .IsEnabled = true, .showPopupOnStart = true, .startShowingFromSessionNumber = session, .gameCountDelay = 2};
  const ConfigOverride on(usual);
  EXPECT_FALSE(greeting.ShouldTrigger()) << "the player has not played enough levels yet";
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 2);
  EXPECT_TRUE(greeting.ShouldTrigger());
  const std::int64_t now = Date::UtcNow().UnixSeconds();
  Preferences::Set(ShowArcadeCrossPromoSagaMapStartupEvent::SessionKey, session - 1);
  for (const auto& [hours, isDue] : {std::pair(23, false), std::pair(25, true)}) {
    PrefsDates::WriteTimer(ShowArcadeCrossPromoSagaMapStartupEvent::TimeKey, now - hours * 3600);
    EXPECT_EQ(greeting.ShouldTrigger(), isDue) << hours;
  }
  ArcadeCrossPromoConfig bySession = usual;
  bySession.useSessionInterval = true;
  bySession.showPopupSessionInterval = 2;
  const ConfigOverride seldom(bySession);
  EXPECT_FALSE(greeting.ShouldTrigger());
}

TEST_F(Settings, OtherGamesCountAsShownOnlyWhenThePopupOpens) {
  PopupCatalog catalog;
  catalog.popups = {{.id = "arcade-cross-promo", .resourcesPath = "Cross-promo popup"}};
  PopupManager& popups = AddObject("Popups").Add<PopupManager>();
  popups.Initialize(catalog);
  auto& greeting = AddObject("Greeting").Add<ShowArcadeCrossPromoSagaMapStartupEvent>();
  greeting.StartRoutine(greeting.Trigger());
  popups.Suspend();  // the player continues before the popup opens
  EXPECT_FALSE(Preferences::Has(ShowArcadeCrossPromoSagaMapStartupEvent::TimeKey));
  popups.Resume();
  greeting.StartRoutine(greeting.Trigger());
  GamePopupRequests::Show(GamePopupRequests::ArcadeCrossPromo)->NotifyOpened();
  EXPECT_TRUE(Preferences::Has(ShowArcadeCrossPromoSagaMapStartupEvent::TimeKey));
}

}  // namespace
}  // namespace game
