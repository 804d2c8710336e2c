#pragma once
#include <optional>
#include <string>

namespace game {

// The feats for which balls were to be given. Runs report some of them; their counters stay between starts. Plain
// numbers, by which they are stored.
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
  static void IncreaseValue(int challenge);
  static void DecreaseValue(int challenge);
  static void ResetValue(int challenge);
  static void ResetData();     // of all
  static void CheckResults();  // those with a full counter are done

  // For screens. Some feats are done or not, without a counter; numbers that are no feat have no text.
  static int GetRequiredValue(int challenge);
  static std::optional<std::string> GetDescription(int challenge);
  static std::optional<std::string> GetCounterString(int challenge);  // "3 / 10"
  static float GetProgressValue(int challenge);                       // 0 to 1
};

}  // namespace game
