#pragma once
#include <set>
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

enum class ChallengeType {
  CT_Level = 0,  // won levels
  CT_Score = 1,  // the best score
  CT_Game_Start = 2,
  CT_Days = 3,  // consecutive days
  CT_Skins = 4,
  CT_FEVER_PLATFORMS = 5,  // in a row
  CT_BOOST_IN_ROW = 6,
  CT_REWARD_LEVEL_NO_BOUNCE = 7,
  CT_BOUNCE_ONLY_ONE_TIME = 8,
  CT_FINISH_LEVEL_TIME = 9,
};
const base::EnumNames& NamesOf(ChallengeType);

enum class ChallengeCategory { CG_Easy = 0, CG_Medium = 1, CG_Hard = 2 };

// How a task's counter is compared with its value.
enum class ChallengeValueType { SUPERIOR = 0, SUPERIOROREGAL = 1, EGAL = 2, INFERIOROREGAL = 3, INFERIOR = 4 };

struct ChallengeTask {
  ChallengeType challengeType = ChallengeType::CT_Level;
  int value = 0;                 // the goal
  std::string description = {};  // key of a text, in which XXX stands for the value
  ChallengeCategory challengeCategory = ChallengeCategory::CG_Easy;
  int reward = 0;
  ChallengeValueType m_ValueType = ChallengeValueType::SUPERIOR;
};

// The older tasks that gave skins. Runs still report to this class, but nothing is counted or won. Only the old skin
// menu still marks tasks as done, for items that are bought there.
class ChallengeManager {
 public:
  // ---- set in the scene ----
  inline static std::vector<ChallengeTask> tasks;

  inline static std::set<int> challengeRewarded;  // tasks whose reward was claimed since the program start
  inline static bool challengeFinished = false;
  inline static int challengeUnlocked = 0;

  static void ChallengePointsEarned(ChallengeType, int /*value*/, bool /*overwrite*/ = false, bool /*save*/ = false) {}
  static void Save() {}
  static bool isChallengeDone(int) { return false; }
  static bool IsRunning() { return false; }

  static void SetChallengeStatus(int task, bool done);
  static int Counter(int task);  // as stored by earlier releases

  static std::string Describe(int task);  // in the player's language; empty for an unknown task

  // ---- for callers outside this game ----
  static void ClaimReward(int task);
  static void ResetChallengeFinished() { challengeFinished = false; }
  static bool WasBought(int task);  // true after SetChallengeStatus(task, true)
  static void ClearData();
  static bool ChallengeAvailable(int task);              // the stored Counter is below the goal
  static std::string GetChallengeDescription(int task);  // for developers, such as "CT_Level 30"
};

}  // namespace game
