#pragma once
#include <set>
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

enum class ChallengeType {
  CT_Level = 0,  // a level is won
  CT_Score = 1,  // the best score
  CT_Game_Start = 2,
  CT_Days = 3,  // days in a row
  CT_Skins = 4,
  CT_FEVER_PLATFORMS = 5,  // in a row
  CT_BOOST_IN_ROW = 6,
  CT_REWARD_LEVEL_NO_BOUNCE = 7,
  CT_BOUNCE_ONLY_ONE_TIME = 8,
  CT_FINISH_LEVEL_TIME = 9,
};
const base::EnumNames& NamesOf(ChallengeType);

enum class ChallengeCategory { CG_Easy = 0, CG_Medium = 1, CG_Hard = 2 };

// How the counter of a task stands to its value when it is done.
enum class ChallengeValueType { SUPERIOR = 0, SUPERIOROREGAL = 1, EGAL = 2, INFERIOROREGAL = 3, INFERIOR = 4 };

struct ChallengeTask {
  ChallengeType challengeType = ChallengeType::CT_Level;
  int value = 0;                 // to reach
  std::string description = {};  // a key of the texts, in which XXX stands for the value
  ChallengeCategory challengeCategory = ChallengeCategory::CG_Easy;
  int reward = 0;
  ChallengeValueType m_ValueType = ChallengeValueType::SUPERIOR;
};

// The older tasks for which skins were given. Runs still report to it, but nothing is counted or won any more. Only the
// old menu for skins goes on marking tasks as done, for what is bought there.
class ChallengeManager {
 public:
  // ---- placed by the author ----
  inline static std::vector<ChallengeTask> tasks;

  inline static std::set<int> challengeRewarded;  // the tasks whose reward was taken since the program began
  inline static bool challengeFinished = false;
  inline static int challengeUnlocked = 0;

  static void ChallengePointsEarned(ChallengeType, int /*value*/, bool /*overwrite*/ = false, bool /*save*/ = false) {}
  static void Save() {}
  static bool isChallengeDone(int) { return false; }
  static bool IsRunning() { return false; }
  static void ClaimReward(int task);
  static void ResetChallengeFinished() { challengeFinished = false; }

  static void SetChallengeStatus(int task, bool done);
  static bool WasBought(int task);  // SetChallengeStatus has said so
  static void ClearData();
  static int Counter(int task);
  static bool ChallengeAvailable(int task);  // its counter is not full

  // Empty when there is no such task.
  static std::string Describe(int task);                 // in the player's language
  static std::string GetChallengeDescription(int task);  // for developers: "CT_Level 30"
};

}  // namespace game
