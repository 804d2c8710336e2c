#include "game/home/greetings/SagaMapStartupEvents.h"

#include <optional>
#include <utility>

#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/greetings/SurveyPopupState.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "game/save/PrefsDates.h"
#include "sdk/analytics/AnalyticsSessionManager.h"

namespace game {

Routine PopupSagaMapStartupEvent::Trigger() {
  const std::shared_ptr<PopupHandle> popup = GamePopupRequests::Show(PopupId());
  if (!popup || popup->IsCompleted()) co_return;
  constexpr auto opened = &PopupSagaMapStartupEvent::OnOpened;
  popup->Opened.Remove(this, opened);  // the popup may still wait from an earlier visit to the map; it counts once
  if (popup->WasShown) {
    OnSeen();
  } else {
    popup->Opened.Add(this, opened);  // the player may leave the map before the popup opens
  }
  co_await popup->Ended();
}

static int CurrentSession() { return sdk::AnalyticsSessionManager::Instance().SessionInfo().count; }

bool ShowSurveyPopupSagaMapStartupEvent::ShouldTrigger() {
  const bool isLater = std::exchange(*SurveyPopupState::SessionStartEvaluated, true);
  const VTL_SurveyPopup& pace = Config<VTL_SurveyPopup>();
  if (!pace.enabled || SurveyPopupState::IsDone()) return false;
  if (!GamePopupRequests::CanShow(GamePopupRequests::Survey)) return false;
  if (SurveyPopupState::ShownCount() == 0) return SurveyPopupState::HasCompletedLevels(pace.levelThreshold);
  SurveyPopupState::CountSessionsFrom(CurrentSession());
  return !isLater && CurrentSession() - SurveyPopupState::FirstShownSession() >= pace.sessionInterval;
}

void ShowSurveyPopupSagaMapStartupEvent::OnSeen() { SurveyPopupState::MarkShown(CurrentSession()); }

bool ShowArcadeCrossPromoSagaMapStartupEvent::ShouldTrigger() {
  const ArcadeCrossPromoConfig& pace = Config<ArcadeCrossPromoConfig>();
  if (!pace.IsEnabled || !pace.showPopupOnStart || !GamePopupRequests::CanShow(GamePopupRequests::ArcadeCrossPromo)) {
    return false;
  }
  const int session = CurrentSession();
  if (session < pace.startShowingFromSessionNumber) return false;
  if (Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) < pace.gameCountDelay) return false;
  const std::optional<std::int64_t> last = PrefsDates::ReadTimer(TimeKey);
  if (!last) return true;
  constexpr std::int64_t hour = 3600;
  const std::int64_t passed = Date::UtcNow().UnixSeconds() - *last;
  // Negative if the clock was ahead at that time.
  const bool isLongAgo = passed >= pace.showPopupHoursInterval * hour || passed < 0;
  const int sessions = session - Preferences::GetInt(SessionKey);
  return (!pace.useSessionInterval || sessions >= pace.showPopupSessionInterval) &&
         (!pace.useHoursInterval || isLongAgo) && sessions > 0;
}

void ShowArcadeCrossPromoSagaMapStartupEvent::OnSeen() {
  PrefsDates::WriteTimer(TimeKey, Date::UtcNow().UnixSeconds());
  Preferences::Set(SessionKey, CurrentSession());
}

bool ShowSeasonalWordHuntSagaMapStartupEvent::ShouldTrigger() {
  return SeasonalWordHunt::IsInProgress() && !SeasonalWordHunt::Seen() &&
         GamePopupRequests::CanShow(GamePopupRequests::SeasonalWordHunt);
}

}  // namespace game
