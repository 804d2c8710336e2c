// Until the classic levels are mixed anew.
#include "game/levels/ClassicPoolsRuntimeLevelRandomizer.h"
#include "game/levels/LevelScriptableObject.h"

namespace game {
std::unique_ptr<const LevelScriptableObject> ClassicPoolsRuntimeLevelRandomizer::TryCreate(
    const LevelGroupScriptableObject&, const LevelScriptableObject&, int) {
  return nullptr;
}
}  // namespace game
