#pragma once
#include <string>
#include <vector>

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

struct ChallengeTask {
  ChallengeType challengeType = ChallengeType::CT_Level;
  int value = 0;            // to reach
  std::string description;  // a key of the texts, in which XXX stands for the value
};

// The older tasks for which skins were given. Runs still report to it, but nothing is counted or won any more.
class ChallengeManager {
 public:
  inline static std::vector<ChallengeTask> tasks;  // placed by the author
  static std::string Describe(int task);           // in the player's language; empty when there is no such task

  static void ChallengePointsEarned(ChallengeType, int /*value*/, bool /*overwrite*/ = false, bool /*save*/ = false) {}
  static bool isChallengeDone(int) { return false; }
};

}  // namespace game
