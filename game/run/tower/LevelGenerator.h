#pragma once
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class BoostData;
class GamePlatformView;
class PlatformData;
enum class GamePlatformItemType;
struct LevelGeneratorSettings;
struct LevelScriptableObject;
struct PlatformsPoolScriptableObject;
struct RingData;

// Builds a level into the tower: its rings, the coins in their gaps, its boosts and the finish. The first instance
// stays when other scenes are loaded; each later one is destroyed.
class LevelGenerator : public SingletonMB<LevelGenerator> {
 public:
  // ---- set in the scene ----
  bool useLevelMaker = false;  // true: a level that cannot be built from `LevelData` stays empty, without a finish
  const LevelGeneratorSettings* levelGeneratorSettings = nullptr;
  std::vector<Template> boosters;  // indexes are boost ids

  void CreateLevelFromScriptableObject(const LevelScriptableObject& level);
  Template TryGetPlatformPrefab(const PlatformData& platform) const;  // null if there is no such ring
  const std::vector<const PlatformsPoolScriptableObject*>& _pools() const;
  // The rings of the level that is in the tower, and its finish as the last element. Empty if no level is built.
  const std::vector<Ref<GameObject>>& platforms() const;
  // Called for items on any ring. Pushes the ball up when it breaks an item.
  void OnPlatformItemHitted(GamePlatformItemType type);

 protected:
  void OnCreated() override;

 private:
  bool TryCreateLevelFromData(const LevelScriptableObject& level);
  void CreateLegacyRings(const LevelScriptableObject& level);
  Ref<GameObject> CreatePlatform(const PlatformData& platform);
  void AddRing(GameObject& ring);
  void CreateCoins(const GamePlatformView& ring);
  bool CreateBoost(const BoostData& boost, Vec3 position);
  void Finish(const std::vector<BoostData>& boosts, const std::vector<RingData>& rings);
  void Dress();

  float spawnPosition_ = 0;
};

}  // namespace game
