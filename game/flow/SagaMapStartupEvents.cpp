#include "game/flow/SagaMapStartupEvents.h"

#include <utility>

#include "game/config/Config.h"
#include "game/config/ServiceConfigs.h"
#include "game/meta/rewards/collections/SeasonalWordHunt.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupHandle.h"
#include "game/ui/shell/SurveyPopupState.h"
#include "sdk/analytics/AnalyticsSessionManager.h"

namespace game {

static int CurrentSession() { return sdk::AnalyticsSessionManager::Instance().SessionInfo().count; }

bool ShowSurveyPopupSagaMapStartupEvent::ShouldTrigger() {
  const bool isLater = std::exchange(SurveyPopupState::SessionStartEvaluated, true);
  const VTL_SurveyPopup& pace = Config<VTL_SurveyPopup>();
  if (!pace.enabled || SurveyPopupState::IsDone()) return false;
  if (!GamePopupRequests::CanShow(GamePopupRequests::Survey)) return false;
  if (SurveyPopupState::ShownCount() == 0) return SurveyPopupState::HasCompletedLevels(pace.levelThreshold);
  return !isLater && CurrentSession() - SurveyPopupState::FirstShownSession() >= pace.sessionInterval;
}

Routine ShowSurveyPopupSagaMapStartupEvent::Trigger() {
  const std::shared_ptr<PopupHandle> popup = GamePopupRequests::Show(GamePopupRequests::Survey);
  if (!popup || popup->IsCompleted()) co_return;
  const auto markShown = [](PopupHandle&) { SurveyPopupState::MarkShown(CurrentSession()); };
  if (popup->WasShown) {
    markShown(*popup);
  } else {
    popup->Opened.Add(this, markShown);
  }
  co_await popup->Ended();
}

bool ShowSeasonalWordHuntSagaMapStartupEvent::ShouldTrigger() {
  return SeasonalWordHunt::IsInProgress() && !SeasonalWordHunt::Seen() &&
         GamePopupRequests::CanShow(GamePopupRequests::SeasonalWordHunt);
}

Routine ShowSeasonalWordHuntSagaMapStartupEvent::Trigger() {
  const std::shared_ptr<PopupHandle> popup = GamePopupRequests::Show(GamePopupRequests::SeasonalWordHunt);
  if (popup && !popup->IsCompleted()) co_await popup->Ended();
}

}  // namespace game
