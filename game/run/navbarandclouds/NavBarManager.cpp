#include "game/run/navbarandclouds/NavBarManager.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/SceneObjectUtilities.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/missions/MissionNavBarButton.h"
#include "game/run/navbarandclouds/BouncingBallSpriteTween.h"
#include "game/run/navbarandclouds/IMapCamera.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarTab.h"

namespace game {
using Keys = PlayerPrefsKeys;
constexpr const char* unlockedFirstTimeKey = "IsMasterUnlockedFirstTime";
constexpr float barSeconds = 0.4f;
constexpr float cloudSeconds = 0.3f, cloudDelay = 0.2f;
constexpr float besideScreen = 2200;

static std::vector<Ref<const Referable>> blockers;

static bool IsBlocked() {
  std::erase_if(blockers, [](const auto& owner) { return !owner; });
  return !blockers.empty();
}

void NavBarManager::OnCreated() {
  useLateralAnimation = useLateralAnimation && cloudTransition;
  if (loadingVisual) loadingVisual->Object().SetActive(false);
  if (loadingAnimationTween) loadingAnimationTween->Object().SetActive(false);
  navBarCanvas_ = canvasSwitcher->GetCanvasGroup();
  navBarVisibilityRequested_ =
      navBarCanvas_->Object().IsActiveInScene() && navBarCanvas_->IsInteractable() && navBarCanvas_->Alpha() > 0;
  if (IsBlocked()) HideNavBarImmediately();
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) { ShowCloud(phase); });
}

void NavBarManager::OnStart() {
  Window::KeepScreenOn();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  const bool skipsMap = scenes && scenes->SkipsMapWithoutCloud();
  if (skipsMap) ParkCloudForGameplay();
  if (Config<KWZCasualUIConfig>().IsSagaMapMainMenu) {
    ShowNavBar();
    SetFocusOn(NavBarButtonType::Map, true);
  }
  StartRoutine(UncoverMap(skipsMap));
}

Routine NavBarManager::UncoverMap(bool skipsMap) {
  const auto find = []() -> Ref<GameObject> {
    const Ref<IMapCamera> map = IMapCamera::Instance();
    return map ? &map->Object() : nullptr;
  };
  co_await StartRoutine(SceneObjectUtilities::WaitForInstance(find, 0.05f, 5.0f)).Ended();
  co_await RealSeconds(0.25);
  const Ref<IMapCamera> map = IMapCamera::Instance();
  if (map && map->Camera) map->Camera->SetEnabled(true);
  const bool isCovered = currentCloudXPos == 0 && !inTransition_;  // false if the player has already left
  if (!skipsMap && isCovered) FadeToSagaMapEnd(false);
}

// ---- the bar ----

void NavBarManager::ShowNavBar() {
  navBarVisibilityRequested_ = true;
  if (IsBlocked()) return;
  showHideTweener_.Stop();
  const Ref<Group> before = std::exchange(navBarCanvas_, canvasSwitcher->GetCanvasGroup());
  if (before && before != navBarCanvas_) before->Object().SetActive(false);  // the configuration has changed the layout
  navBarCanvas_->SetInteractable(true);
  showHideTweener_ = navBarCanvas_->FadeTo(1, barSeconds).InRealTime().Play(this);
  if (Preferences::GetInt(Keys::RACE_JUST_FINISHED) == 1) ShowRaceOverIcon();
  onNavBarShowed.Raise();
}

void NavBarManager::HideNavBar() {
  navBarVisibilityRequested_ = false;
  showHideTweener_.Stop();
  navBarCanvas_->SetInteractable(false);
  Sequence fade;
  fade.Then(navBarCanvas_->FadeTo(0, barSeconds)).Call([this] { HideNavBarImmediately(); });
  showHideTweener_ = fade.InRealTime().Play(this);
}

void NavBarManager::HideNavBarImmediately() {
  showHideTweener_.Stop();
  navBarCanvas_->SetInteractable(false);
  navBarCanvas_->SetAlpha(0);
  navBarCanvas_->Object().SetActive(false);
  onNavBarHided.Raise();
}

void NavBarManager::CheatHideNavBar() {
  navBarVisibilityRequested_ = false;
  HideNavBarImmediately();
}

void NavBarManager::BlockNavBarVisibility(const Referable* owner) {
  if (!owner || std::ranges::find(blockers, owner, &Ref<const Referable>::Get) != blockers.end()) return;
  blockers.push_back(owner);
  if (const Ref<NavBarManager> manager = Instance()) manager->HideNavBarImmediately();
}

void NavBarManager::UnblockNavBarVisibility(const Referable* owner, bool showNavBar) {
  if (!owner || std::erase(blockers, Ref<const Referable>(owner)) == 0 || IsBlocked()) return;
  const Ref<NavBarManager> manager = Instance();
  if (!manager) return;
  if (!showNavBar) manager->navBarVisibilityRequested_ = false;
  if (manager->navBarVisibilityRequested_) manager->ShowNavBar();
}

// ---- its tabs ----

void NavBarManager::SetFocusOn(NavBarButtonType type, bool force) {
  if (missionNavBarButton) missionNavBarButton->CheckForNavBarMissionButton();
  if (!force && type == currentlySelected) return;
  currentlySelected = type;
  for (const Ref<NavBarTab>& tab : navBarCanvas_->Object().FindAllBelow<NavBarTab>()) {
    if (tab->buttonType != type || !tab->Object().IsActive()) continue;  // IsActive: the whole bar may be hidden
    SetAllButtonUnfocus();
    return tab->SetSelectedVisual();
  }
}

void NavBarManager::SetAllButtonUnfocus() {
  for (const Ref<NavBarTab>& tab : Object().FindAllBelow<NavBarTab>()) {
    tab->ResetAnimationTween();  // also while the bar is hidden
  }
  currentlySelected = NavBarButtonType::Play;
  HideMasterButton();
}

void NavBarManager::GiveFocusBack() {
  CallAfter(this, RealSeconds(0), [this] {  // waits until the bar is shown again
    const Ref<SceneLoader> scenes = SceneLoader::Instance();
    if (!scenes || scenes->IsInLevel()) SetFocusOn(NavBarButtonType::Play, true);
  });
}

void NavBarManager::ShowRVIcon() { canvasSwitcher->ShowRVIcon(); }
void NavBarManager::HideRVIcon() { canvasSwitcher->HideRVIcon(); }
void NavBarManager::ShowRaceOverIcon() { canvasSwitcher->ShowRaceOverIcon(); }
void NavBarManager::HideRaceOverIcon() { canvasSwitcher->HideRaceOverIcon(); }
void NavBarManager::ShowIntroPlayHand() {
  if (pressPlayIntro) pressPlayIntro->SetActive(true);
}
void NavBarManager::HideIntroPlayHand() {
  if (pressPlayIntro) pressPlayIntro->SetActive(false);
}

bool NavBarManager::IsOnSagaMap() const {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  return scenes && !scenes->IsAway();
}

// ---- the entrance to the second mode ----

GSEvents& NavBarManager::GetGSEvents() { return GSEvents::World(); }
PlayerInfo& NavBarManager::GetPlayerInfo() { return PlayerInfo::Instance(); }

static bool IsMasterReached() {
  const VortelMasterConfig& config = Config<VortelMasterConfig>();
  return config.IsMasterEnabled && Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL) >= config.masterUnlockLevel;
}
bool NavBarManager::IsMasterKnown() { return IsMasterReached() && !IsMasterNew(); }
bool NavBarManager::IsMasterNew() { return IsMasterReached() && Preferences::GetInt(Keys::MASTER_POPUP_SHOWED) == 0; }

void NavBarManager::ShowMasterButton() {
  if (!IsMasterReached()) return;
  const bool introduced = !IsMasterNew();
  SymbolCollectionEvent& symbols = SymbolCollectionEvent::Instance();
  if (Config<VortelMasterConfig>().IsSymbolEventEnabled && !introduced && !symbols.IsUnlocked &&
      Preferences::GetInt(unlockedFirstTimeKey) == 0) {
    symbols.eventStartedDateTime = Date::UtcNow();
    symbols.currentEventIndex = 0;
    symbols.SaveData(false);
    Preferences::Set(unlockedFirstTimeKey, 1);
  }
  GetGSEvents().TriggerEvent("UI", "OPEN", "PanelOldCoreButton");
  if (introduced || !LevelBreak::TakeRoomFor(LevelBreak::Screen::SecondMode)) return;
  GetPlayerInfo().InitValuesFromEconomy();
  ShowMasterPopup();
}
void NavBarManager::HideMasterButton() { GetGSEvents().TriggerEvent("UI", "CLOSE", "PanelOldCoreButton"); }
void NavBarManager::ShowMasterPopup() { GetGSEvents().TriggerEvent("UI", "OPEN", "PopupGeneral"); }

// ---- the cloud ----

void NavBarManager::SetInTransition(bool is) {
  inTransition_ = is;
  const Ref<FSMManager> phases = FSMManager::Instance();
  ShowCloud(phases ? phases->CurrentPhase : GamePhase::MAIN_MENU);
}

// Hides the cloud while a level runs, to save time.
void NavBarManager::ShowCloud(GamePhase phase) {
  if (lateralFade) lateralFade->Object().SetActive(inTransition_ || phase == GamePhase::MAIN_MENU);
}

void NavBarManager::SlideCloud(float from, float to, float delay, std::function<void()> arrived) {
  cloudTransitionTween_.Finish();
  cloudTransition->SetPosition({from, 0});
  isCloudComing_ = to == 0;
  Sequence slide;
  slide.Then(cloudTransition->MoveTo({to, 0}, cloudSeconds).Ease(cloudTransitionEase).Delay(delay));
  slide.CallAt(delay, [] { SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh, 0.8f); });
  slide.Call(std::move(arrived));
  cloudTransitionTween_ = slide.InRealTime().Play(this);
}

// During a dissolve the cloud starts over the screen, so that the scene behind stays hidden.
static float CloudStart(float side) { return Graphics::IsDissolving() ? 0 : side; }

// Returns true if the cloud covers the screen. Ends a movement that is still playing.
bool NavBarManager::IsCloudThere() {
  cloudTransitionTween_.Finish();
  return currentCloudXPos == 0;
}

void NavBarManager::FadeToPlayStart() {
  if (!useLateralAnimation || IsCloudThere()) return;
  SetInTransition(true);
  SlideCloud(CloudStart(besideScreen), 0, 0, [this] { currentCloudXPos = 0; });
}
void NavBarManager::FadeToPlayEnd() {
  if (!useLateralAnimation || (currentCloudXPos == -1 && !IsCloudComing())) return;
  SlideCloud(0, -besideScreen, cloudDelay, [this] {
    currentCloudXPos = -1;
    SetInTransition(false);
  });
}

void NavBarManager::FadeToTowerStart() {
  if (!useLateralAnimation) return;
  if (IsCloudThere()) currentCloudXPos = -1;
  SetInTransition(true);
  SlideCloud(besideScreen, 0, 0, [this] {
    currentCloudXPos = 0;
    SetFocusOn(NavBarButtonType::Tower, true);
  });
}
void NavBarManager::FadeToTowerEnd() {
  if (useLateralAnimation && currentCloudXPos == -1) currentCloudXPos = 0;
  FadeToPlayEnd();
}

void NavBarManager::FadeToSagaMapStart(const HomeReturn& how) {
  if (!useLateralAnimation || IsCloudThere()) return;
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  const auto arrive = [scenes, how] {
    if (scenes) scenes->FadeToSagaMapOver(how);
  };
  if (scenes && scenes->CanReturnToMapInstantly()) {
    ParkCloudOffScreen();
    return arrive();
  }
  if (scenes && scenes->CanChainLevelWithoutCloud()) {
    ParkCloudForGameplay();
    return arrive();
  }
  SetInTransition(true);
  SlideCloud(CloudStart(-besideScreen), 0, 0, [this, arrive] {
    currentCloudXPos = 0;
    arrive();
  });
}

void NavBarManager::FadeToSagaMapEnd(bool instant) {
  if (!useLateralAnimation || (currentCloudXPos == 1 && !IsCloudComing())) return;
  if (instant) return ParkCloudOffScreen();
  SlideCloud(0, besideScreen, 0, [this] {
    currentCloudXPos = 1;
    SetInTransition(false);
  });
}

void NavBarManager::ParkCloudOffScreen() {
  if (!useLateralAnimation) return;
  cloudTransitionTween_.Stop();
  cloudTransition->SetPosition({besideScreen, 0});
  currentCloudXPos = 1;
  SetInTransition(false);
}
void NavBarManager::ParkCloudForGameplay() {
  if (!useLateralAnimation) return;
  ParkCloudOffScreen();
  currentCloudXPos = -1;
}

}  // namespace game
