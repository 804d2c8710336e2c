#include "game/run/missions/MissionsManager.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "game/run/missions/ChallengesOnboardingPopup.h"
#include "game/run/missions/MissionLevelScreenManager.h"
#include "game/run/missions/MissionsDatas.h"
#include "game/run/missions/MissionsTab.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/ThemeManager.h"
#include "sdk/analytics/AnalyticsEventTimer.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"

namespace game {
using Keys = PlayerPrefsKeys;
using Names = Constants::Tracking::MissionsTab;
constexpr int offeredWithCompletedOnes = 3;
constexpr double secondsToSettle = 0.2;

static int PlayerLevel() { return Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0) + 1; }
static sdk::AnalyticsEventTimer& GameTimer() {
  static sdk::AnalyticsEventTimer timer;
  return timer;
}
static void ForgetRequest() {
  for (const char* key : {Keys::MISSION_SELECTED_ID, Keys::MISSION_DEBUG, Keys::MISSION_FORCED}) {
    Preferences::Delete(key);
  }
}

// The timer pauses while the game is in the background.
void MissionsManager::OnPause(bool paused) { paused ? GameTimer().Pause() : GameTimer().Resume(); }

// ---- setup ----

void MissionsManager::OnCreated() {
  RefreshFeatureAvailability();
  UpdateMissionStatus();
  FSMManager::onGamePhaseChanged.Add(this, &MissionsManager::OnGamePhaseChanged);
}

// Ends the preparation of a new scene if the player starts before it is complete.
void MissionsManager::OnGamePhaseChanged(GamePhase, GamePhase phase) {
  if (phase != GamePhase::GAME || !initialization_.IsPlaying()) return;
  initialization_.Stop();  // no introduction during a run
  if (missionGenerated_) CompleteLevelPreparation();
}

// Prepares the first level of a new scene. The level flow announces only later levels.
void MissionsManager::OnStart() {
  if (!levelPrepared_) PrepareForNewLevel();
  initialization_ = CallAfter(this, RealSeconds(secondsToSettle), [this] { CompleteLevelPreparation(); });
}

void MissionsManager::RefreshFeatureAvailability() {
  const KWZMissionConfig& config = Config<KWZMissionConfig>();
  featureActivated = missionsTab && missionsDatas && config.Mission && PlayerLevel() >= config.AppearLevel;
  if (featureActivated) missionsDatas->LoadAllMissionsSaveState();
}

std::vector<Mission*> MissionsManager::GetMissionSelection() const {
  if (!missionsDatas) return {};
  MissionsDatas& all = *missionsDatas;
  if (Config<KWZMissionConfig>().ShowCompleted) return all.GetMultipleMission(offeredWithCompletedOnes);
  return all.GetMultipleUncompletedMissions(all.simultaneousMissionCount, PlayerLevel(), all.onePerRewardType);
}
void MissionsManager::FetchMissions() {
  Mission* const mission = Selected();
  currentMissionSelection = GetMissionSelection();
  if (mission) Select(*mission);
}

void MissionsManager::Select(Mission& mission) {
  auto place = std::ranges::find(currentMissionSelection, &mission);
  if (place == currentMissionSelection.end()) {
    place = currentMissionSelection.insert(currentMissionSelection.begin(), &mission);
  }
  currentMission = static_cast<int>(place - currentMissionSelection.begin());
}

bool MissionsManager::IsThereNewMission(bool reports) {
  if (Preferences::GetInt(Keys::MISSION_FORCE_NEW_MISSION_FEEDBACK) == 1) return true;
  for (const Mission* mission : GetMissionSelection()) {
    if (mission->completed || mission->unlockedAtLevel != PlayerLevel()) continue;
    if (!reports) return true;
    VortelAnalyticsManager::Track(Names::c_UNLOCKED_MISSION_ID,
                                  {{Names::c_LEVEL_ID, Base::levelNumber()},
                                   {Names::c_GAME_COUNT_ID, sdk::AnalyticsStorageHelper::Instance().GetGameCount()},
                                   {Names::c_MISSION_NAME_ID, mission->missionName}});
    return true;
  }
  return false;
}

Mission* MissionsManager::Selected() const {
  const bool isValid = currentMission >= 0 && currentMission < std::ssize(currentMissionSelection);
  return isValid ? currentMissionSelection[static_cast<std::size_t>(currentMission)] : nullptr;
}

bool MissionsManager::IsDebug(const Mission& mission) const {
  return &mission == &missionsDatas->debugMission || mission.uniqueID == 0;
}

Mission* MissionsManager::GetActiveMissionDatas() const {
  Mission* const mission = Selected();
  if (!mission) LogInfo("[MissionsManager] No Active mission");
  return mission;
}

Mission* MissionsManager::GetCurrentMissionDatas() const {
  if (const Mission* const mission = Selected()) return missionsDatas->GetMissionFromUniqueID(mission->uniqueID);
  LogInfo("[MissionsManager] No mission selected");
  return nullptr;
}

Ref<MissionLevelScreenManager> MissionsManager::GetMissionLevelScreenManager() {
  if (!screens_) screens_ = Get<MissionLevelScreenManager>();
  return screens_;
}

// ---- choosing a mission ----

void MissionsManager::SelectMission(int index) {
  if (index < 0 || index >= std::ssize(currentMissionSelection)) {
    return LogWarning("[MissionsManager] Cannot select mission out of currentMissionSelection");
  }
  currentMission = index;
}

void MissionsManager::LoadSelectedLevel() {
  if (Selected()) LoadMission(Keys::MISSION_SELECTED_ID, currentMission);
}
void MissionsManager::LoadDebugMission() { LoadMission(Keys::MISSION_DEBUG, 1); }
void MissionsManager::LoadForcedMission(int uniqueID) { LoadMission(Keys::MISSION_FORCED, uniqueID); }

void MissionsManager::LoadMission(const char* requestKey, int request) {
  const Ref<GameManager> game = GameManager::Instance();
  if (loadLocked_ || !game) return;
  loadLocked_ = true;
  Preferences::Set(requestKey, request);
  LevelChoice::RequestMission();
  game->ReloadScene();
}

void MissionsManager::CompleteAllMissions() {
  missionsDatas->CompleteAllMissions();
  FetchMissions();
}
void MissionsManager::DeleteAllMissionSavedDatas() {
  missionsDatas->ResetAllSavedMissionDatas();
  Preferences::Delete(Keys::MISSION_SELECTED_ID);
  FetchMissions();
}

void MissionsManager::PlayAgain() {
  const KWZMissionConfig& config = Config<KWZMissionConfig>();
  const int last = Preferences::GetInt(Keys::MISSION_LAST_SELECTED, -1);
  if (LevelChoice::Type() != LevelType::MISSION) return;
  // Without this button, a player could never leave a mission that is too hard.
  if (!config.ShowLeaveMissionButton) return LevelChoice::Choose(LevelType::NORMAL);
  if (!config.Mission || last == -1) return;
  LevelChoice::RequestMission();
  Preferences::Set(Keys::MISSION_SELECTED_ID, last);
}

void MissionsManager::UpdateMissionStatus() {
  if (levelPrepared_ || LevelChoice::IsExotic() || LevelChoice::Mission() != MissionChoice::Requested) return;
  LevelChoice::Choose(LevelType::MISSION);
}

Mission* MissionsManager::ResolvePendingMission() {
  if (!featureActivated || !missionsDatas || LevelChoice::IsExotic()) return nullptr;
  if (LevelChoice::Mission() == MissionChoice::None) return nullptr;
  if (Preferences::Has(Keys::MISSION_FORCED)) {
    return missionsDatas->GetMissionFromUniqueID(Preferences::GetInt(Keys::MISSION_FORCED));
  }
  if (Preferences::Has(Keys::MISSION_DEBUG)) return &missionsDatas->debugMission;
  const auto offered = currentMissionSelection.empty() ? GetMissionSelection() : currentMissionSelection;
  const int index = Preferences::GetInt(Keys::MISSION_SELECTED_ID, currentMission);
  return index >= 0 && index < std::ssize(offered) ? offered[static_cast<std::size_t>(index)] : nullptr;
}

const LevelScriptableObject* MissionsManager::TryResolveMissionForReuse() {
  const Mission* const mission = ResolvePendingMission();
  return mission ? mission->level : nullptr;
}

// ---- the mission's level ----

void MissionsManager::SuspendForLevelTransition() {
  initialization_.Stop();
  StopRoutines();
  if (onboardingPopup) onboardingPopup->Object().SetActive(false);
  if (GetMissionLevelScreenManager()) screens_->SuspendForLevelTransition();
  // For the home screen: a won level may have unlocked a mission. CompleteLevelPreparation comes only with PLAY.
  if (missionsTab) missionsTab->RefreshNewMissionSign(false);
}

void MissionsManager::PrepareForNewLevel() {
  RefreshFeatureAvailability();
  SuspendForLevelTransition();
  Mission* const mission = ResolvePendingMission();
  loadLocked_ = missionGenerated_ = missionAnnounced_ = false;
  levelPrepared_ = true;
  currentMission = -1;
  if (featureActivated) FetchMissions();
  if (GetMissionLevelScreenManager()) screens_->ResetForNewLevel();
  if (!mission || !mission->level) {
    if (LevelChoice::Mission() != MissionChoice::None) {
      LevelChoice::Choose(LevelChoice::IsExotic() ? LevelChoice::Type() : LevelType::NORMAL);
    }
    return ForgetRequest();
  }

  Select(*mission);
  LevelChoice::Choose(LevelType::MISSION);
  Preferences::Set(Keys::MISSION_LAST_SELECTED, currentMission);
  ForgetRequest();
  // Stores a new request for this mission. It is deleted when the player sees the level.
  const bool isDebug = IsDebug(*mission);
  Preferences::Set(isDebug ? Keys::MISSION_DEBUG : Keys::MISSION_FORCED, isDebug ? 1 : mission->uniqueID);
}

bool MissionsManager::GeneratePreparedMissionLevel() {
  if (!levelPrepared_) PrepareForNewLevel();
  const Mission* const mission = Selected();
  // A selected mission need not be the next level.
  const bool isNext = mission && LevelChoice::Type() == LevelType::MISSION;
  if (missionGenerated_ || !isNext || !LevelManager::Instance()) return missionGenerated_;
  if (const Ref<UI> ui = Expected<UI>()) ui->HideTopBar();
  LevelManager::Instance()->CreateMissionLevelFromScriptableObject(*mission->level);
  UpdateTheme(*mission);
  ReplaceLevelEndPlatform(*mission);
  missionGenerated_ = true;
  return true;
}

void MissionsManager::UpdateTheme(const Mission& mission) const {
  const Ref<ThemeManager> themes = Expected<ThemeManager>();
  if (!themes) return;
  if (mission.missionColorTheme) return themes->SetColorTheme(mission.missionColorTheme);
  if (const ColorThemeConfig* const lists = themes->GetColorThemeConfig()) {
    const int index =
        IsDebug(mission) ? Random::Shared().Below(100) : missionsDatas->GetMissionIndexFromUniqueID(mission.uniqueID);
    themes->SelectColorTheme(index, lists->MissionThemes, LevelType::MISSION, true);
  }
}

void MissionsManager::ReplaceLevelEndPlatform(const Mission& mission) {
  const Ref<Base> tower = Base::Instance();
  if (!mission.levelEndPlatformPrefab || !tower || tower->platforms.empty() || !tower->platforms.back()) return;
  Ref<GameObject>& last = tower->platforms.back();
  const Transform& place = last->Place();
  GameObject& finish = mission.levelEndPlatformPrefab.Copy(*place.Parent());
  finish.Place().SetPosition(place.Position());
  finish.Place().SetRotation(place.Rotation());
  last->Destroy();
  last = finish;
}

void MissionsManager::CompleteLevelPreparation() {
  initialization_.Stop();
  if (missionsTab) missionsTab->RefreshNewMissionSign();
  if (!missionGenerated_) return DoOnboarding();
  const Mission* const mission = Selected();  // before subscribers run: they may leave the mission
  if (std::exchange(missionAnnounced_, true)) return;
  const Ref<UI> ui = UI::Instance();
  if (const Ref<GameplayHudController> hud = ui ? ui->Hud() : nullptr) {
    hud->HideScore();
    hud->HideTopScore();
    hud->HideProgress();  // missions have their own display
  }
  onMissionLevelLoaded.Raise();
  GameTimer().Start();
  VortelAnalyticsManager::Track(Names::c_MISSION_START_ID, {{Names::c_MISSION_NAME_ID, mission->missionName}});
  ForgetRequest();
}

// Introduces the missions once, in the first ordinary level after they are unlocked.
void MissionsManager::DoOnboarding() {
  if (!featureActivated || !onboardingPopup || Preferences::Has(Keys::MISSION_ONBOARDED)) return;
  if (LevelChoice::Type() != LevelType::NORMAL) return;
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (scenes && scenes->IsForScreenOnly()) return;  // the introduction would open unseen behind the screen
  if (LevelBreak::TakeRoomFor(LevelBreak::Screen::Missions)) onboardingPopup->Object().SetActive(true);
}

// ---- the end of the mission ----

void MissionsManager::SetCurrentMissionCompleted() {
  const Mission* const mission = Selected();
  if (!mission) return;
  if (IsDebug(*mission)) return LogInfo("[MissionsManager] Cannot complete Debug Mission");
  missionsDatas->SetMissionCompletedFromGUID(mission->uniqueID);
  Tracking(true);
}

void MissionsManager::Tracking(bool status) {
  const Mission* const mission = Selected();
  if (!mission) return;
  sdk::AnalyticsEventTimer timer = GameTimer();  // continues if the player continues after a video
  timer.Stop();
  const int collected = GetMissionLevelScreenManager() ? screens_->GetCurrentCollectibleCount() : 0;
  VortelAnalyticsManager::Track(Names::c_MISSION_FINISH_ID,
                                {{Names::c_MISSION_NAME_ID, mission->missionName},
                                 {Names::c_POWERUP_TYPE_ID, base::NameOf(mission->rewardType)},
                                 {Names::c_ITEMS_COLLECTED_ID, collected},
                                 {Names::c_REWARD_COUNT_ID, mission->rewardQuantity},
                                 {Names::c_STATUS_ID, status},
                                 {Names::c_GAME_LENGTH_ID, timer.GetDuration()}});
}

}  // namespace game
