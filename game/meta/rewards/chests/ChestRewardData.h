#pragma once
#include <string>

#include "base/Record.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {

// What the chest of a league brings.
struct ChestRewardData {
  int rewardAmount = 0;  // coins, when there is no ball for the player
  ESkinType rewardSkinType = ESkinType::RV;
  // How it looks, where it is not the usual chest of its league.
  std::string chest2dClosed, chest2dOpen;        // sprites on the ladder
  std::string chest3d;                           // the large one, as League::chest
  std::string bgColor;                           // of the light behind it
  std::string fxTrailsColor, fxTrailsOverColor;  // of the paper that bursts out: face and back
  static const base::Record& Fields();
};

}  // namespace game
