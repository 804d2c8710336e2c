#pragma once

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

// The older tasks for which skins were given. Runs still report to it, but nothing is counted or won any more.
class ChallengeManager {
 public:
  static void ChallengePointsEarned(ChallengeType, int /*value*/, bool /*overwrite*/ = false, bool /*save*/ = false) {}
  static bool isChallengeDone(int) { return false; }
};

}  // namespace game
