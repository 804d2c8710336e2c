#pragma once
#include <string>

#include "base/Record.h"
#include "game/run/ballskins/SkinData.h"

namespace game {

// The content of a league's chest.
struct ChestRewardData {
  int rewardAmount = 0;  // coins, if there is no ball to win
  ESkinType rewardSkinType = ESkinType::RV;
  // Replaces the usual look of the league's chest.
  std::string chest2dClosed, chest2dOpen;        // sprites on the ladder
  std::string chest3d;                           // name of the large chest, as in League::chest
  std::string bgColor;                           // of the light behind the chest
  std::string fxTrailsColor, fxTrailsOverColor;  // front and back colour of the confetti
  static const base::Record& Fields();
};

}  // namespace game
