#include "game/levels/nextlevel/ExoticLevelSchedule.h"

#include <algorithm>

#include "base/Log.h"
#include "game/common/config/LevelConfigs.h"

namespace game {

std::vector<LevelType> ExoticLevelSchedule::GetActiveTypes() {
  std::vector<LevelType> types;
  if (Config<KWZRemoteConfig>().BonusLevels) types.push_back(LevelType::ASRM);
  if (Config<KWZRemoteConfig>().BossLevels) types.push_back(LevelType::BOSS);
  return types;
}

int ExoticLevelSchedule::GetMinimumLevel(const KWZExoticLevelsRemoteConfig& config, LevelType type) {
  if (type == LevelType::BOSS) return std::max(config.BossMinimumLevel, 1);
  return type == LevelType::ASRM ? std::max(config.ASMRMinimumLevel, 1) : 1;
}

bool ExoticLevelSchedule::IsScheduled(int levelIndex, LevelType type) {
  const auto& config = Config<KWZExoticLevelsRemoteConfig>();
  const int start = config.ExoticLevelsStart;
  const int separation = config.ExoticLevelsSeparation;
  const int level = levelIndex + 1;
  // Most levels end here: CountBefore asks for each of them.
  if (separation > 0 && levelIndex % separation != 0 && level != start) return false;

  const std::vector<LevelType> active = GetActiveTypes();
  if (std::ranges::find(active, type) == active.end()) return false;
  if (level < start || level < GetMinimumLevel(config, type)) return false;
  if (separation <= 0) {
    base::LogError("[ExoticLevelSchedule] Invalid ExoticLevelsSeparation={}. Skipping {} at level {}.", separation,
                   base::NameOf(type), level);
    return false;
  }
  // The first exotic level may come before the first multiple of the separation.
  if (levelIndex % separation != 0) return separation > start && level == start && type == active[0];

  const int turn = (std::max(levelIndex - start, 0) + separation - 1) / separation;
  return type == active[static_cast<std::size_t>(turn) % active.size()];
}

int ExoticLevelSchedule::CountBefore(int levelIndex, LevelType type) {
  // An invalid separation means that no levels are scheduled. Returns early, so that IsScheduled logs one error and not
  // one for each level.
  if (Config<KWZExoticLevelsRemoteConfig>().ExoticLevelsSeparation <= 0) return IsScheduled(levelIndex, type);
  int count = 0;
  for (int index = 0; index < levelIndex; ++index) count += IsScheduled(index, type);
  return count;
}

}  // namespace game
