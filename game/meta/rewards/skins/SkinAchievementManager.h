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

  // The same for who knows its number.
  static void SetChallengeStatus(int challenge, bool done) { SetChallengeStatus(SkinChallenge{challenge}, done); }
  static bool IsChallengeDone(int challenge) { return IsChallengeDone(SkinChallenge{challenge}); }
  static int GetValue(int challenge) { return GetValue(SkinChallenge{challenge}); }
  static void IncreaseValue(int challenge) { IncreaseValue(SkinChallenge{challenge}); }
  static void DecreaseValue(int challenge) { DecreaseValue(SkinChallenge{challenge}); }
  static void ResetValue(int challenge) { ResetValue(SkinChallenge{challenge}); }
  static int GetRequiredValue(int challenge) { return GetRequiredValue(SkinChallenge{challenge}); }
  static std::optional<std::string> GetDescription(int challenge) { return GetDescription(SkinChallenge{challenge}); }
  static std::optional<std::string> GetCounterString(int challenge) {
    return GetCounterString(SkinChallenge{challenge});
  }
  static float GetProgressValue(int challenge) { return GetProgressValue(SkinChallenge{challenge}); }
};

}  // namespace game
