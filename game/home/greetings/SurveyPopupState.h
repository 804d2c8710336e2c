#pragma once
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {

// Counts how often the player was asked for an opinion.
class SurveyPopupState {
 public:
  static constexpr int MAX_APPEARANCES = 2;
  static constexpr const char* SHOWN_COUNT_KEY = PlayerPrefsKeys::SURVEY_SHOWN_COUNT;
  static constexpr const char* FIRST_SHOWN_SESSION_KEY = "SurveyPopup.FirstShownSession";
  static constexpr const char* TAKEN_KEY = PlayerPrefsKeys::SURVEY_TAKEN;
  inline static OfPlayer<bool> SessionStartEvaluated;  // true once this launch has asked whether the survey is due

  static int ShownCount();
  static int FirstShownSession();
  static bool HasCompletedLevels(int threshold);
  static bool IsDone();  // true if the player has answered, or was asked twice
  static void MarkShown(int session);
  // Stores `session` as the session of the first survey, unless this phone has stored one. Needed if the player has
  // seen the survey on another phone, which counts other sessions.
  static void CountSessionsFrom(int session);
  static void MarkTaken();
};

}  // namespace game
