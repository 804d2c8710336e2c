#include "game/run/tower/EndlessModeSettings.h"

#include <algorithm>

#include "game/common/helpers/Collections.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {

const ListOfLevels* EndlessModeSettings::GetListOfLevels(ListOfLevels::LevelDifficulty difficulty) const {
  const auto found = std::ranges::find(LevelScriptableObjectsList, difficulty, &ListOfLevels::levelDifficulty);
  return found == LevelScriptableObjectsList.end() ? nullptr : &*found;
}

const std::vector<const LevelScriptableObject*>& EndlessModeSettings::GetLevelsScriptableObject(int batch) const {
  static const std::vector<const LevelScriptableObject*> none;
  if (LevelBatchesOrder.empty()) return none;
  const ListOfLevels* const list = GetListOfLevels(GetLooped(LevelBatchesOrder, batch));
  return list ? list->levels : none;
}

const PlatformData* EndlessModeSettings::GetPlatformData(int batch, int level, int platform,
                                                         bool& isLastPlatform) const {
  isLastPlatform = true;
  const auto& levels = GetLevelsScriptableObject(batch);
  if (level < 0 || static_cast<std::size_t>(level) >= levels.size()) return nullptr;
  const std::vector<PlatformData>& rings = levels[static_cast<std::size_t>(level)]->GetPlatforms();
  isLastPlatform = platform >= static_cast<int>(rings.size()) - 1;
  if (platform < 0 || static_cast<std::size_t>(platform) >= rings.size()) return nullptr;
  return &rings[static_cast<std::size_t>(platform)];
}

}  // namespace game
