#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {
class PlatformData;
struct LevelScriptableObject;

// Hand-made levels of one difficulty.
struct ListOfLevels {
  enum class LevelDifficulty { Begin, Easy, Medium, Hard, SuperHard, ASMR, Boss, Others };
  std::string name = {};
  LevelDifficulty levelDifficulty = LevelDifficulty::Begin;
  std::vector<const LevelScriptableObject*> levels;
};

// What the tower without an end is put together from: a level of each batch in turn, and then from the first one again.
struct EndlessModeSettings {
  std::vector<ListOfLevels> LevelScriptableObjectsList;
  std::vector<ListOfLevels::LevelDifficulty> LevelBatchesOrder;  // there is a list for each of these
  Vec3 CameraInitialAngle, CameraInitialPositon;                 // before the start
  int levelSwitchPlatformsCount = 10;                            // rings from one colour scheme to the next

  const ListOfLevels* GetListOfLevels(ListOfLevels::LevelDifficulty difficulty) const;  // the first such one, or null
  const std::vector<const LevelScriptableObject*>& GetLevelsScriptableObject(int batch) const;  // empty without any
  const PlatformData* GetPlatformData(int batch, int level, int platform, bool& isLastPlatform) const;  // or null
};

}  // namespace game
