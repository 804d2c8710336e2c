#pragma once

namespace game {

// How often the player was asked for an opinion.
class SurveyPopupState {
 public:
  inline static bool SessionStartEvaluated = false;  // in this run of the program

  static int ShownCount();
  static int FirstShownSession();
  static bool HasCompletedLevels(int threshold);
  static bool IsDone();  // answered, or asked twice
  static void MarkShown(int session);
  static void MarkTaken();
  static void ResetSession() { SessionStartEvaluated = false; }
};

}  // namespace game
