#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/levels/LevelScriptableObject.h"
#include "game/levels/LevelTemplateScriptableObject.h"
#include "game/levels/rings/PlatformType.h"

namespace game {
struct PlatformsPoolScriptableObject;
struct TowerConfig;

// Makes new levels of ready-made rings, for authors: see ./levels. It draws from the shared dice. A level for which
// there are no rings is empty, with a line in the log.
class LevelMaker {
 public:
  LevelMaker(const std::vector<const PlatformsPoolScriptableObject*>& rings, const TowerConfig& curve)
      : pools_(rings), tower_(curve) {}

  LevelScriptableObject FromTemplate(LevelTemplateScriptableObject wanted);
  LevelScriptableObject Legacy(int index);  // as hard as the tower's own level at that place
  LevelScriptableObject Boss();
  LevelScriptableObject Bonus();

  // Many at once. Their numbers go on from batch to batch.
  std::string groupName;
  int fileNameStartAt = 0;  // the number of the next level
  int numberOfLevels = 10;
  int bonusLevelEvery = 5;  // only checked, as the other inputs: none of the batches below uses it
  std::vector<LevelTemplateScriptableObject> templatesComposition;  // take turns

  struct Batch {
    std::string folderName;
    std::vector<LevelScriptableObject> levels;
  };
  Batch GenerateLevelsFromTemplate();
  Batch GenerateLegacyLevels();  // a run as long as the template says, a level like the tower's own, and so on
  Batch GenerateBossLevels();
  Batch GenerateASMRLevels();

  // Ring by ring.
  void GenerateNewLevel(const std::string& name);  // an empty one, to which the others add
  const LevelScriptableObject& GetCurrentLevel() const { return level_; }
  void AddPlatform(int difficulty, int id, float angle, float offset);
  void AddBoost(Vec3 position, const Rotation& rotation);
  // Each is turned by so much from the one before it, in this direction: 1, -1, or 0 for not at all. The first one goes
  // on where the level has got to.
  void GenerateStairs(int pool, int id, int length, float angle, int direction, float offset, float lastOffset);
  static bool FrequencyChance(float frequency);  // true as often, from 0 to 1
  static PlatformType PoolIdToPlatformType(int pool);

 private:
  bool HasTemplate() const;
  Batch MakeBatch(const std::string& folderName, const std::function<void(int number)>& make);
  bool Has(std::initializer_list<int> wanted) const;
  int Draw(int pool) const;                          // the place of a ring in it
  void GenerateBonusPart(int length, float offset);  // rings in a soft curve

  const std::vector<const PlatformsPoolScriptableObject*>& pools_;
  const TowerConfig& tower_;
  LevelScriptableObject level_;
  float constructAngle_ = 0;  // of the next ring; the next level goes on from there
  std::size_t templateIndex_ = 0;
};

}  // namespace game
