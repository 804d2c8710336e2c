#pragma once
#include <optional>
#include <string>

namespace game {

// The feats for which balls were to be given. Runs report some of them; their counters stay between starts.
enum class SkinChallenge {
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
  static void SetChallengeStatus(SkinChallenge challenge, bool done);
  static bool IsChallengeDone(SkinChallenge challenge);
  static int GetValue(SkinChallenge challenge);
  static void IncreaseValue(SkinChallenge challenge);
  static void DecreaseValue(SkinChallenge challenge);
  static void ResetValue(SkinChallenge challenge);
  static void ResetData();     // of all
  static void CheckResults();  // those with a full counter are done

  // For screens. Some feats are done or not, without a counter; numbers that are no feat have no text.
  static int GetRequiredValue(SkinChallenge challenge);
  static std::optional<std::string> GetDescription(SkinChallenge challenge);
  static std::optional<std::string> GetCounterString(SkinChallenge challenge);  // "3 / 10"
  static float GetProgressValue(SkinChallenge challenge);                       // 0 to 1
};

}  // namespace game
