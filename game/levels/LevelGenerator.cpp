#include "game/levels/LevelGenerator.h"

#include "engine/scene/GameObject.h"
#include "game/levels/LevelGeneratorSettings.h"
#include "game/levels/PlatformData.h"

namespace game {

namespace {
template <class T>
bool Has(const std::vector<T>& list, int index) {
  return index >= 0 && static_cast<std::size_t>(index) < list.size();
}
}  // namespace

void LevelGenerator::OnCreated() {
  if (Instance() != Ref<LevelGenerator>(this)) return Object().Destroy();
  Object().KeepBetweenScenes();
  if (!levelGeneratorSettings) return;
  _finish = levelGeneratorSettings->finish;
  _finishReward = levelGeneratorSettings->finishReward;
}

const std::vector<const PlatformsPoolScriptableObject*>& LevelGenerator::_pools() const {
  static const std::vector<const PlatformsPoolScriptableObject*> none;
  return levelGeneratorSettings ? levelGeneratorSettings->_pools : none;
}

Template LevelGenerator::TryGetPlatformPrefab(const PlatformData& platform) const {
  if (platform.PlatformPrefab()) return platform.PlatformPrefab();
  if (!Has(_pools(), platform.PlatformDifficulty())) return {};
  const PlatformsPoolScriptableObject* const pool = _pools()[static_cast<std::size_t>(platform.PlatformDifficulty())];
  if (!pool || !Has(pool->platforms, platform.PlatformID())) return {};
  return pool->platforms[static_cast<std::size_t>(platform.PlatformID())];
}

}  // namespace game
