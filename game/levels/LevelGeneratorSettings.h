#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {
struct LevelDataSettings;

// Ring templates to which the rings of classic levels (PlatformData) refer by pool and index.
struct PlatformsPoolScriptableObject {
  int ID = 0;
  std::vector<Template> platforms;
};

// The parts from which levels are built. Created once, lives as long as the game.
struct LevelGeneratorSettings {
  Template UI;  // not used, like finishReward and the three paths below
  Template finish, finishReward;
  Template bossPrize, bonusPrize;  // placed above the finish; may be null
  // A decoration all around the trunk. Boss levels repeat it from top to bottom, at equal distances. May be null.
  Template bossTrunk;
  Template boost;
  std::string levelPath = "Assets/LevelGenerationTest/Levels/";
  std::string poolPath = "Assets/LevelGenerationTest/Pools/";
  std::string levelGroupControllerPath = "Assets/LevelGenerationTest/LevelGroupController/";
  std::vector<const PlatformsPoolScriptableObject*> pools;
  Template coinPrefab;
  const LevelDataSettings* levelData = nullptr;  // may be null
};

}  // namespace game
