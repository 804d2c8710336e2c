#pragma once
#include <optional>
#include <string>

namespace game {

// Achievements that were meant to unlock balls. Runs only report SixFloors. The counters are stored under these names,
// and the completed achievements under these numbers.
enum SkinChallenge {
  TwoLevelsWitoutFail = 4,
  TenAccelerators = 5,
  BonusLevelWithoutTouch = 6,
  OneBounceOnly = 7,
  FiveBonusLevels = 8,
  ThirtyLevel = 9,
  UpsideDown = 10,
  SixFloors = 11,
};

class SkinAchievementManager {
 public:
  static void SetChallengeStatus(int challenge, bool done);
  static bool IsChallengeDone(int challenge);
  static int GetValue(int challenge);
  static void ResetValue(int challenge);

  // ---- for callers outside this game ----
  static void IncreaseValue(int challenge);
  static void DecreaseValue(int challenge);
  static void ResetData();     // deletes the progress of all achievements
  static void CheckResults();  // marks achievements with a full counter as done
  // Returns a text such as "3 / 10"; nullopt for achievements of one step.
  static std::optional<std::string> GetCounterString(int challenge);
  static float GetProgressValue(int challenge);  // 1 for a full counter; may be higher
  // GetRequiredValue returns the greatest int for unknown numbers, GetDescription returns nullopt.
  static int GetRequiredValue(int challenge);
  static std::optional<std::string> GetDescription(int challenge);
};

}  // namespace game
