#pragma once
#include <string>

#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/meta/rewards/SkinData.h"

namespace game {

// What the chest of a league looks like, and what it brings.
struct ChestRewardData {
  std::string chest2dClosed, chest2dOpen;  // pictures
  Template chest3d;                        // stands on the platform of the panel
  int rewardAmount = 0;                    // coins
  ESkinType rewardSkinType = ESkinType::RV;
  Color bgColor, fxTrailsColor, fxTrailsOverColor;  // of the ground and the fireworks
  Ref<Material> pillarMaterial;
};

}  // namespace game
