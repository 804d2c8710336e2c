#include "game/ui/shell/SurveyPopupState.h"

#include "engine/platform/Preferences.h"
#include "game/kits/PlayerPrefsKeys.h"

namespace game {
using engine::Preferences;

static constexpr const char *shownCount = PlayerPrefsKeys::SURVEY_SHOWN_COUNT,
                            *firstSession = PlayerPrefsKeys::SURVEY_FIRST_SESSION,
                            *taken = PlayerPrefsKeys::SURVEY_TAKEN;

int SurveyPopupState::ShownCount() { return Preferences::GetInt(shownCount); }
int SurveyPopupState::FirstShownSession() { return Preferences::GetInt(firstSession); }
bool SurveyPopupState::HasCompletedLevels(int threshold) {
  return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) >= threshold;
}
bool SurveyPopupState::IsDone() { return Preferences::GetInt(taken) == 1 || ShownCount() > 1; }

void SurveyPopupState::MarkShown(int session) {
  if (ShownCount() == 0) Preferences::Set(firstSession, session);
  Preferences::Set(shownCount, ShownCount() + 1);
}

void SurveyPopupState::MarkTaken() { Preferences::Set(taken, 1); }

}  // namespace game
