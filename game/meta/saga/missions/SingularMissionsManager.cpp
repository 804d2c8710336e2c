#include "game/meta/saga/missions/SingularMissionsManager.h"

#include <algorithm>
#include <limits>

#include "base/Letters.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/config/FeatureManager.h"
#include "game/config/MissionConfigs.h"
#include "game/flow/FSMManager.h"
#include "game/kits/Constants.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/saga/missions/SingularMissionProgressView.h"
#include "game/meta/saga/missions/SingularMissionsConfiguration.h"
#include "game/meta/saga/run/BoostersManager.h"
#include "game/save/CurrencyManager.h"
#include "game/texts/LocalizationManager.h"
#include "game/tower/Base.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using Names = Constants::Tracking::SingularMission;
constexpr const char* trackedMissionKey = PlayerPrefsKeys::SINGULAR_MISSION_TRACKED;

static Ref<SingularMissionProgressView> View() { return SingularMissionProgressView::Instance(); }

// ---- the start of a level ----

void SingularMissionsManager::OnStart() {
  if (View()) View()->Hide(false);
  if (FeatureManager::Config().SingularMissions) CallAfter(this, Seconds(0.3), [this] { Initialize(); });
}

void SingularMissionsManager::PrepareForNewLevel() {
  if (initialized_) Initialize();
}

void SingularMissionsManager::Initialize() {
  completionSequence_.Stop();
  initialized_ = true;
  winFinalized_ = false;
  winResult_.reset();
  FSMManager::onGamePhaseChanged.Remove(this, &SingularMissionsManager::OnGamePhaseRequested);
  if (View()) View()->SetInputBlocked(false);
  isActive_ = Base::currentLevel() + 1 >= FirstAppearLevel;
  if (!isActive_) {
    if (View()) View()->Hide(false);
    return;
  }
  FSMManager::onGamePhaseChanged.Add(this, &SingularMissionsManager::OnGamePhaseRequested);
  SingularMissionConfig& mission = Configuration->GetCurrentMission();
  mission.DiscardProgress();
  SetMission(mission);
  const Ref<FSMManager> phases = FSMManager::Instance();
  const bool hasBegun = phases && phases->CurrentPhase == GamePhase::GAME;  // by a quick player
  if (View() && !hasBegun) View()->Show();
  if (mission.IsComplete() && !hasBegun) PayForgottenMission();
}

// One that was completed in an earlier session and not paid.
void SingularMissionsManager::PayForgottenMission() {
  const Ref<SingularMissionProgressView> view = View();
  if (view) view->SetInputBlocked(true);
  Sequence steps;
  steps.Pause(0.5f).Call([this, view] {
    const int reward = currentMission_->RewardAmount();
    CurrencyManager::AddCurrency(reward);
    currentMission_ = &Configuration->GetNextMission();  // so that nothing pays twice
    if (view) view->CelebrateCompletion(reward);
  });
  steps.Pause(1.5f).Call([view] {
    if (view) view->Hide(true);
  });
  steps.Pause(0.5f).Call([this, view] {
    SetMission(*currentMission_);
    if (view) view->Show();
  });
  steps.Pause(0.5f).Call([view] {
    if (view) view->SetInputBlocked(false);
  });
  completionSequence_ = steps.Play(this);
}

void SingularMissionsManager::SetMission(SingularMissionConfig& mission) {
  currentMission_ = &mission;
  UpdateProgress();
  const int index = Configuration->CurrentIndex();
  if (Preferences::GetInt(trackedMissionKey, -1) == index) return;
  Track(Names::c_SINGULAR_MISSION_STARTED_ID, 0);
  Preferences::Set(trackedMissionKey, index);
}

void SingularMissionsManager::UpdateProgress() {
  if (View()) View()->UpdateProgress(*currentMission_, Configuration->CurrentIndex());
}

// ---- in the run ----

void SingularMissionsManager::OnGamePhaseRequested(GamePhase, GamePhase phase) {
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
  if (boosters && boosters->boosterPopupOpen) return;
  const int before = currentMission_->CurrentCount();
  currentMission_->SetCurrentCount(before + std::min(count, std::numeric_limits<int>::max() - before));
  if (View() && View()->isVisible()) UpdateProgress();
}

// ---- the win ----

const std::optional<SingularMissionsManager::MissionWinResult>& SingularMissionsManager::FinalizeWin() {
  if (std::exchange(winFinalized_, true) || !isActive_) return winResult_;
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
  sdk::Properties properties = {
      {Names::c_SINGULAR_MISSION_TYPE_ID, currentMission_->Description.substr(0, 32)},
      {Names::c_SINGULAR_MISSION_COUNT_ID, Format("{}", Configuration->CurrentIndex())},
      {Constants::Tracking::c_GAME_COUNT_ID, Format("{}", sdk::AnalyticsStorageHelper::Instance().GetGameCount())}};
  if (reward > 0) properties[Names::c_SINGULAR_MISSION_COIN_ID] = Format("{}", reward);
  sdk::MorvikTevla::TrackCustomEventWithContext(event, properties);
}

}  // namespace game
