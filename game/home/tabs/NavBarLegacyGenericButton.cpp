#include "game/home/tabs/NavBarLegacyGenericButton.h"

#include <utility>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Picture.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/sagamap/SagaMapButton.h"
#include "game/home/sagamap/SagaMapShopButton.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/UI.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsTab.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {

void NavBarLegacyGenericButton::OnCreated() {
  if (buttonSelectedMarker) buttonSelectedMarker->SetActive(false);
}
void NavBarLegacyGenericButton::OnEnabled() {
  if (buttonType == NavBarButtonType::Map && !Config<LevelStartUIConfig>().mapButtonEnabled) Object().SetActive(false);
}

void NavBarLegacyGenericButton::ButtonPressed() {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (bar && (bar->currentlySelected == buttonType || bar->isInTransition())) return;
  if (bar) bar->currentlySelected = buttonType;
  if (ChangeNavBarButtonVisualOnSelect) {
    punchTween_.Finish();
    punchTween_ = Place().ScaleTo(0.2f, 0.25f).Relative().Punch().InRealTime().Play(this);
    SetSelectedVisual();
  }
  CheckForSagaMap();
}

void NavBarLegacyGenericButton::OnStart() {
  sagaMapOpenedAction.Add(this, [this] { Act(&NavBarLegacyGenericButton::ActOnMap); });
  sagaMapClosedAction.Add(this, [this] { Act(&NavBarLegacyGenericButton::ActInLevel); });
}
void NavBarLegacyGenericButton::Act(void (NavBarLegacyGenericButton::*action)(SceneLoader&)) {
  if (buttonType == NavBarButtonType::Leaderboard) {
    return LogInfo("[NavBarLegacyGenericButton] Leaderboard not available");
  }
  if (const Ref<SceneLoader> scenes = Expected<SceneLoader>()) (this->*action)(*scenes);
}

void NavBarLegacyGenericButton::CheckForSagaMap() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  (scenes && scenes->IsInLevel() ? sagaMapClosedAction : sagaMapOpenedAction).Raise();
}

// ---- actions ----

static void Report(const char* action) {
  using Names = Constants::Tracking::NavBar;
  VortelAnalyticsManager::Track(Names::c_NAVBAR_ID, {{Names::c_NAVBAR_BUTTON_ID, action}});
}

// True on the full map, false on the home screen with the player's country.
static bool IsOnWorldMap(const SceneLoader& scenes) {
  const Ref<IWorldMap> world = IWorldMap::Instance();
  return !scenes.IsSagaMap() && world && world->IsWorldMap();
}

// Marks the clouds as away, so that they do not cover a change between two parts of the map.
static void ForgetCloud() {
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->currentCloudXPos = 1;
}

void NavBarLegacyGenericButton::ActOnMap(SceneLoader& scenes) {
  switch (buttonType) {
    case NavBarButtonType::Skins:
      if (const auto shop = Get<SagaMapShopButton>()) shop->OpenShopMenu();
      return Report("SkinsSagaMapOpened");
    case NavBarButtonType::Center:
      scenes.LoadSelectedLevel();
      return Report("CenterSagaMapOpened");
    case NavBarButtonType::Settings:
      scenes.shouldAutoOpenSettings = true;
      return scenes.LoadSelectedLevel();
    case NavBarButtonType::Play:
      Report("PlaySagaMapOpened");
      if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->HideIntroPlayHand();
      return scenes.LoadSelectedLevel();
    case NavBarButtonType::Map:
      if (IsOnWorldMap(scenes)) {
        ForgetCloud();
        sagaMapClosedAction.Raise();
      }
      return scenes.IsInTower() ? scenes.RemoveTowerScene() : void();
    case NavBarButtonType::World:
      if (!scenes.IsSagaMap() && !IsOnWorldMap(scenes)) sagaMapClosedAction.Raise();
      return scenes.IsInTower() ? scenes.RemoveTowerScene() : void();
    case NavBarButtonType::Challenges:
      scenes.shouldAutoOpenChallengesTab = true;
      scenes.LoadSelectedLevel();
      return Report("ChallengesSagaMapOpened");
    case NavBarButtonType::League:
      scenes.shouldAutoOpenLeagueTab = true;
      return scenes.LoadSelectedLevel();
    case NavBarButtonType::Tower:
      return scenes.LoadTowerScene();
    default:
      return;
  }
}

static void CloseMissionsTab(bool keepFocus) {
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (missions && missions->missionsTab) missions->missionsTab->CloseMissionTab(keepFocus);
}
static void CloseLeagueTab() {
  if (const Ref<LeaguesManager> leagues = Expected<LeaguesManager>()) leagues->CloseLeagueTab();
}
static void CloseSkinShop() {
  if (const Ref<CasualUIManager> shop = Expected<CasualUIManager>()) shop->CloseSkinShop();
}

void NavBarLegacyGenericButton::MasterActionButton() {
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->HideNavBar();
  CloseSkinShop();
  if (const Ref<SceneLoader> scenes = Expected<SceneLoader>()) scenes->LoadTowerScene();
}

void NavBarLegacyGenericButton::ActInLevel(SceneLoader& scenes) {
  switch (buttonType) {
    case NavBarButtonType::Skins:
      CloseMissionsTab(true);
      CloseLeagueTab();
      if (const Ref<CasualUIManager> shop = Expected<CasualUIManager>())
        shop->OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
      Report("SkinsButton");
      return Report("SkinsSagaMapClosed");
    case NavBarButtonType::Center:
      if (const auto way = Get<SagaMapButton>()) way->GoToSagaMap();
      return Report("CenterSagaMapClosed");
    case NavBarButtonType::Settings:
      if (const Ref<UI> ui = Expected<UI>()) ui->SettingsClicked();
      return Report("SettingsButton");
    case NavBarButtonType::Play:
      Report("PlaySagaMapClosed");
      CloseSkinShop();
      CloseMissionsTab(false);
      CloseLeagueTab();
      return Report("PlayButton");
    case NavBarButtonType::Map:
      Report("MapSagaMapClosed");
      if (const auto way = Get<SagaMapButton>()) way->GoToSagaMap();
      return;
    case NavBarButtonType::World:
      Report("WorldSagaMapClosed");
      ForgetCloud();
      if (const auto way = Get<SagaMapButton>()) way->GoToWorldMap();
      return;
    case NavBarButtonType::Challenges:
      if (const Ref<MissionsManager> missions = Expected<MissionsManager>(); missions && missions->missionsTab) {
        missions->missionsTab->OpenMissionTab();
      }
      return Report("ChallengesSagaMapClosed");
    case NavBarButtonType::League:
      CloseSkinShop();
      if (const Ref<LeaguesManager> leagues = Expected<LeaguesManager>()) leagues->OpenLeagueTab();
      return;
    case NavBarButtonType::Tower:
      return scenes.LoadTowerScene();
    default:
      return;
  }
}

// ---- look ----

void NavBarLegacyGenericButton::OnLateFrame() {
  if (!selected_) return;
  const bool isSelected = *std::exchange(selected_, {});
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  if (isSelected && bar) {
    bar->SetAllButtonUnfocus();
    selected_.reset();
  }
  ChangeTo(isSelected);
  if (isSelected && bar && buttonType == NavBarButtonType::Map) bar->ShowMasterButton();
}

void NavBarLegacyGenericButton::ChangeTo(bool isSelected) {
  const bool isNew = Config<KWNewUIButtonsConfig>().IsNewNavBar;
  Vec2 size = isSelected ? Vec2{190, 190} : Vec2{170, 170};
  if (!isNew) size = isSelected ? Vec2{190, 150} : Vec2{150, 320};
  // False if other code has resized it.
  const bool isAsShown = sizeTween_.IsPlaying() || Get<Rect>()->Size() == shownSize_;
  if (std::exchange(shownSize_, size) == size && isAsShown) return;
  sizeTween_.Finish();
  if (isSelected && buttonSelectedMarker) buttonSelectedMarker->SetActive(true);
  Sequence change;
  change.Then(TweenTo(*Get<Rect>(), &Rect::Size, &Rect::SetSize, size, 0.25f));
  change.Call([this, isSelected] {
    if (buttonSelectedMarker) buttonSelectedMarker->SetActive(isSelected);
  });
  sizeTween_ = change.InRealTime().Play(this);
  const Ref<Picture> ground = Get<Picture>();
  if (isNew || !ground) return;
  const Color color = isSelected ? Color{0.2509804f, 0.7843138f, 1, 0.33f} : Color{0, 0, 0, 0.33f};
  fadeTween_.Finish();
  fadeTween_ = ground->ColorTo(color, isSelected ? 0.1f : 0.25f).InRealTime().Play(this);
}

}  // namespace game
