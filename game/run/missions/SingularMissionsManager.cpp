#include "game/run/missions/SingularMissionsManager.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "base/Letters.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/missions/SingularMissionsConfiguration.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"

namespace game {
using Names = Constants::Tracking::SingularMission;
constexpr const char* trackedMissionKey = "lastMission";

static Ref<SingularMissionProgressView> View() { return SingularMissionProgressView::Instance(); }

// ---- the start of a level ----

void SingularMissionsManager::OnStart() {
  HideView();
  if (!FeatureManager::Config().SingularMissions) return;
  CallAfter(this, Seconds(0.3), [this] { Initialize(true, Config<SingularMissionsConfig>().FirstTimeAppearLevel); });
}

// Unblocks touches, also during a payment.
void SingularMissionsManager::OnDestroyed() {
  if (View()) View()->SetInputBlocked(false);
}

void SingularMissionsManager::HideView() {
  if (View()) View()->Hide(false);
}

void SingularMissionsManager::PrepareForNewLevel() {
  if (initialized_) Initialize(true, Config<SingularMissionsConfig>().FirstTimeAppearLevel);
}

static bool HasRunBegun() {
  const Ref<FSMManager> phases = FSMManager::Instance();
  return phases && phases->CurrentPhase == GamePhase::GAME;
}

void SingularMissionsManager::Initialize(bool isActive, int firstTimeAppearLevel) {
  completionSequence_.Stop();
  initialized_ = true;
  winResult_.reset();
  FSMManager::onGamePhaseChanged.Remove(this, &SingularMissionsManager::OnGamePhaseRequested);
  if (View()) View()->SetInputBlocked(false);
  const bool hasAny = Configuration && !Configuration->Missions.empty();
  isActive_ = isActive && hasAny && Base::levelNumber() >= firstTimeAppearLevel;
  if (!isActive_) return HideView();
  FSMManager::onGamePhaseChanged.Add(this, &SingularMissionsManager::OnGamePhaseRequested);
  SingularMissionConfig& mission = Configuration->GetCurrentMission();
  mission.DiscardProgress();
  // The stored target was lost: pays nothing.
  if (mission.TargetCount() <= 0) Configuration->InitializeMission(mission);
  SetMission(mission, false);
  if (LevelChoice::Type() == LevelType::MISSION) return HideView();  // has its own task, and ends without a win
  if (HasRunBegun()) return;
  if (View()) View()->Show();
  if (mission.IsComplete()) PayForgottenMission();
}

// Pays a mission that was completed in an earlier session.
void SingularMissionsManager::PayForgottenMission() {
  const Ref<SingularMissionProgressView> view = View();
  if (view) view->SetInputBlocked(true);
  Sequence steps;
  steps.Pause(0.5f).Call([this, view] {
    const int reward = currentMission_->RewardAmount();
    CurrencyManager::AddCurrency(reward);
    currentMission_ = &Configuration->GetNextMission();  // never pays twice
    if (view) view->CelebrateCompletion(reward);
  });
  steps.Pause(1.5f).Call([view] {
    if (view) view->Hide(true);
  });
  steps.Pause(0.5f).Call([this, view] {
    SetMission(*currentMission_, true);
    if (view && !HasRunBegun()) view->Show();
  });
  steps.Pause(0.5f).Call([view] {
    if (view) view->SetInputBlocked(false);
  });
  completionSequence_ = steps.Play(this);
}

void SingularMissionsManager::SetMission(SingularMissionConfig& mission, bool animate) {
  currentMission_ = &mission;
  UpdateProgress(animate);
  const int index = Configuration->CurrentIndex();
  if (Preferences::GetInt(trackedMissionKey, -1) == index) return;
  Track(Names::c_SINGULAR_MISSION_STARTED_ID, 0);
  Preferences::Set(trackedMissionKey, index);
}

void SingularMissionsManager::UpdateProgress(bool animate) {
  if (View()) View()->UpdateProgress(*currentMission_, animate);
}

// ---- during the run ----

void SingularMissionsManager::OnGamePhaseRequested(GamePhase, GamePhase phase) {
  if (Instance() && Instance().Get() != this) return;  // otherwise older instances would pay, too
  const Ref<SingularMissionProgressView> view = View();
  if (view && phase == GamePhase::GAME) {
    view->HideAfterBuffer(Config<VTL_SingularMissionExtensions>().CollapseBufferDuration);
  }
  if (view && (phase == GamePhase::SUCCESS || phase == GamePhase::FAILURE)) view->Hide(false);
  if (phase == GamePhase::SUCCESS) FinalizeWin();
}

void SingularMissionsManager::AddMissionProgress(std::string_view missionEvent, int count) {
  if (!isActive_ || !base::IsSameInAnyCase(missionEvent, currentMission_->Event) || currentMission_->IsComplete())
    return;
  const Ref<BoostersManager> boosters = BoostersManager::Instance();
  if (boosters && boosters->boosterPopupOpen && Config<KWZMissionConfig>().Mission) return;
  const std::int64_t sum = std::int64_t{currentMission_->CurrentCount()} + count;
  currentMission_->SetCurrentCount(static_cast<int>(std::min<std::int64_t>(sum, std::numeric_limits<int>::max())));
  if (View() && View()->isVisible()) UpdateProgress(false);
}

void SingularMissionsManager::CompleteMission() {
  if (!isActive_) return;
  currentMission_->Complete();
  UpdateProgress(false);
}

// ---- the win ----

const std::optional<SingularMissionsManager::MissionWinResult>& SingularMissionsManager::FinalizeWin() {
  if (winResult_ || !isActive_) return winResult_;
  if (!currentMission_->IsComplete()) {
    currentMission_->CommitProgress();
    return winResult_;
  }
  winResult_ = {.Title = LocalizationManager::GetString("MISSION", Format("{}", Configuration->CurrentIndex() + 1)),
                .Objective = currentMission_->Objective(),
                .Reward = currentMission_->RewardAmount()};
  Track(Names::c_SINGULAR_MISSION_COMPLETED_ID, winResult_->Reward);
  CurrencyManager::AddCurrency(winResult_->Reward);
  currentMission_->CommitProgress();
  currentMission_ = &Configuration->GetNextMission();
  return winResult_;
}

void SingularMissionsManager::Track(const char* event, int reward) const {
  sdk::Properties values = {
      {Names::c_SINGULAR_MISSION_TYPE_ID, base::CutToUtf16(currentMission_->Description, 32)},
      {Names::c_SINGULAR_MISSION_COUNT_ID, Configuration->CurrentIndex()},
      {Constants::Tracking::c_GAME_COUNT_ID, sdk::AnalyticsStorageHelper::Instance().GetGameCount()}};
  if (reward > 0) values[Names::c_SINGULAR_MISSION_COIN_ID] = reward;
  VortelAnalyticsManager::Track(event, values);
}

}  // namespace game
