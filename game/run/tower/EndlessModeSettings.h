#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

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

// The levels from which the endless tower is built. Each batch is a difficulty. The tower takes a random level from
// each batch in turn, then begins again with the first batch.
struct EndlessModeSettings {
  std::vector<ListOfLevels> LevelScriptableObjectsList;
  std::vector<ListOfLevels::LevelDifficulty> LevelBatchesOrder;  // each of these needs a list above
  Vec3 CameraInitialAngle, CameraInitialPositon;                 // of the camera before the start
  int levelSwitchPlatformsCount = 10;                            // the colours change after more rings than this

  // Returns the first list of this difficulty, or null.
  const ListOfLevels* GetListOfLevels(ListOfLevels::LevelDifficulty difficulty) const;
  // Empty if there are no such levels.
  const std::vector<const LevelScriptableObject*>& GetLevelsScriptableObject(int batch) const;
  // Returns null if there is no such ring.
  const PlatformData* GetPlatformData(int batch, int level, int platform, bool& isLastPlatform) const;
};

}  // namespace game
