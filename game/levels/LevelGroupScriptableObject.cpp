#include "game/levels/LevelGroupScriptableObject.h"

namespace game {

const LevelScriptableObject* LevelGroupScriptableObject::GetLevelByIndex(int index) const {
  if (levels.empty() || index < 0) return nullptr;
  return levels[static_cast<std::size_t>(index) % levels.size()];
}

}  // namespace game
