#include "game/home/greetings/SurveyPopupState.h"

#include "engine/platform/Preferences.h"

namespace game {
using engine::Preferences;

int SurveyPopupState::ShownCount() { return Preferences::GetInt(SHOWN_COUNT_KEY); }
int SurveyPopupState::FirstShownSession() { return Preferences::GetInt(FIRST_SHOWN_SESSION_KEY); }
bool SurveyPopupState::HasCompletedLevels(int threshold) {
  return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) >= threshold;
}
bool SurveyPopupState::IsDone() { return Preferences::GetInt(TAKEN_KEY) == 1 || ShownCount() >= MAX_APPEARANCES; }

void SurveyPopupState::MarkShown(int session) {
  if (ShownCount() == 0) Preferences::Set(FIRST_SHOWN_SESSION_KEY, session);
  Preferences::Set(SHOWN_COUNT_KEY, ShownCount() + 1);
}

void SurveyPopupState::CountSessionsFrom(int session) {
  if (!Preferences::Has(FIRST_SHOWN_SESSION_KEY)) Preferences::Set(FIRST_SHOWN_SESSION_KEY, session);
}

void SurveyPopupState::MarkTaken() { Preferences::Set(TAKEN_KEY, 1); }

}  // namespace game
