#include "game/levels/nextlevel/LevelPath.h"

#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelGroupScriptableObject.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {

// Later settings override earlier ones.
LevelPath::Place LevelPath::ResolveLevel(const Groups& groups, int usualGroup, int index) {
  Place level{.type = LevelType::NORMAL, .group = usualGroup};
  const auto isBonusLevel = [&] {
    const LevelScriptableObject* const found = LevelAt(GroupAt(groups, level.group), index);
    level.isSound = level.isSound && found;
    return found && found->isBonus;
  };

  const auto& themed = Config<KWZThematicsLevelsConfig>();
  if (index == 0 && themed.FirstLevel) {
    level.group = themed.FirstLevelGroupIndex;
    level.type = LevelType::FRUITS;
  }
  if (themed.AllBonusLevels) {
    level.group = themed.AllBonusLevelGroupIndex;
    if (isBonusLevel()) level.type = LevelType::FRUITS;
  }
  const auto& test = Config<ZNT_LevelsTest>();
  if (test.Enabled && index >= test.From - 1 && index < test.To) {
    level.group = test.LevelGroupindex;
    return level;
  }
  const auto takeHandMade = [&](const auto& levels) {
    if (!levels.Enabled || isBonusLevel()) return;
    if (index > levels.From && index < levels.To) level.group = levels.HandMadeLevelGroupIndex;
  };
  takeHandMade(Config<KWZHandMadeLevels20to30>());
  takeHandMade(Config<KWZHandMadeLevels31to40>());
  return level;
}

const LevelGroupScriptableObject* LevelPath::GroupAt(const Groups& groups, int index) {
  if (index < 0 || static_cast<std::size_t>(index) >= groups.size()) return nullptr;
  const LevelGroupScriptableObject* const group = groups[static_cast<std::size_t>(index)];
  return group && group->GetLevelsCount() > 0 ? group : nullptr;
}

const LevelScriptableObject* LevelPath::LevelAt(const LevelGroupScriptableObject* group, int index) {
  return group ? group->GetLevelByIndex(index) : nullptr;
}

}  // namespace game
