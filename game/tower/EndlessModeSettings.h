#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {
class PlatformData;
struct LevelScriptableObject;

// Authored levels of one difficulty.
struct ListOfLevels {
  enum class LevelDifficulty { Begin, Easy, Medium, Hard, SuperHard, ASMR, Boss, Others };
  std::string name = {};
  LevelDifficulty levelDifficulty = LevelDifficulty::Begin;
  std::vector<const LevelScriptableObject*> levels;
};

// What the endless tower is built from: one level of each batch in turn, then from the first batch again.
struct EndlessModeSettings {
  std::vector<ListOfLevels> LevelScriptableObjectsList;
  std::vector<ListOfLevels::LevelDifficulty> LevelBatchesOrder;  // there is a list for each of these
  Vec3 CameraInitialAngle, CameraInitialPositon;                 // before the start
  int levelSwitchPlatformsCount = 10;                            // rings from one colour scheme to the next

  // The first list of this difficulty, or null.
  const ListOfLevels* GetListOfLevels(ListOfLevels::LevelDifficulty difficulty) const;
  // Empty if there are none.
  const std::vector<const LevelScriptableObject*>& GetLevelsScriptableObject(int batch) const;
  const PlatformData* GetPlatformData(int batch, int level, int platform, bool& isLastPlatform) const;  // or null
};

}  // namespace game
