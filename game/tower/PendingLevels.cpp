// Until levels adapt to the player, and the classic ones are mixed anew.
#include "game/levels/ClassicPoolsRuntimeLevelRandomizer.h"
#include "game/levels/DynamicDifficulty.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {
LevelData DynamicDifficulty::Apply(const LevelData& level, const LevelScriptableObject&, int,
                                   const LevelDataSettings&) {
  return level;
}
std::optional<std::string> DynamicDifficulty::AnalyticsValue() { return {}; }
void DynamicDifficulty::Record(int, bool, float, int) {}
std::unique_ptr<const LevelScriptableObject> ClassicPoolsRuntimeLevelRandomizer::TryCreate(
    const LevelGroupScriptableObject&, const LevelScriptableObject&, int) {
  return nullptr;
}
}  // namespace game
