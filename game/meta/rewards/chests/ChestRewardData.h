#pragma once
#include "base/Record.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {

// What the chest of a league brings.
struct ChestRewardData {
  int rewardAmount = 0;  // coins, when there is no ball for the player
  ESkinType rewardSkinType = ESkinType::RV;
  static const base::Record& Fields();
};

}  // namespace game
