#pragma once
#include "base/Log.h"

namespace game {

enum class SkinChallenge { SixFloors = 0 };

// The feats that unlock skins.
class SkinAchievementManager {
 public:
  static void SetChallengeStatus(SkinChallenge, bool) { base::NotBuilt("skins for feats"); }
};

}  // namespace game
