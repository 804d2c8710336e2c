#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/levels/LevelScriptableObject.h"
#include "game/levels/making/LevelTemplateScriptableObject.h"
#include "game/levels/rings/PlatformType.h"

namespace game {
struct PlatformsPoolScriptableObject;
struct TowerConfig;

// Makes new levels from ready-made rings, for authors: see ./levels. Uses the shared random generator. If no rings fit,
// returns an empty level and logs an error.
class LevelMaker {
 public:
  LevelMaker(const std::vector<const PlatformsPoolScriptableObject*>& rings, const TowerConfig& curve)
      : pools_(rings), tower_(curve) {}

  LevelScriptableObject FromTemplate(LevelTemplateScriptableObject wanted);
  LevelScriptableObject Legacy(int index);  // as hard as the level with this index on the tower's difficulty curve
  LevelScriptableObject Boss();
  LevelScriptableObject Bonus();

  // Inputs of the functions that return a Batch. The numbers of the levels continue from batch to batch.
  std::string groupName;
  int fileNameStartAt = 0;  // the number of the next level
  int numberOfLevels = 10;
  int bonusLevelEvery = 5;                                          // only checked for a valid value; no batch uses it
  std::vector<LevelTemplateScriptableObject> templatesComposition;  // GenerateLevelsFromTemplate uses them in turn

  struct Batch {
    std::string folderName;
    std::vector<LevelScriptableObject> levels;
  };

  // Functions that build a level ring by ring.
  void GenerateNewLevel(const std::string& name);  // starts an empty level; the following functions add to it
  const LevelScriptableObject& GetCurrentLevel() const { return level_; }
  void AddPlatform(int difficulty, int id, float angle, float offset);
  void AddBoost(Vec3 position, const Rotation& rotation);
  // Adds a row of rings. Each ring is turned by `angle` from the ring before, in this direction: 1, -1, or 0 for no
  // turn. The first ring continues where the previous call ended, even in another level.
  void GenerateStairs(int pool, int id, int length, float angle, int direction, float offset, float lastOffset);

  // ---- for callers outside this game ----
  Batch GenerateLevelsFromTemplate();
  // Every other level is a bonus level of equal rings whose gaps form a winding path. The others come from Legacy.
  Batch GenerateLegacyLevels();
  Batch GenerateBossLevels();
  Batch GenerateASMRLevels();
  static bool FrequencyChance(float frequency);  // true with this probability, from 0 to 1
  static PlatformType PoolIdToPlatformType(int pool);

 private:
  bool HasTemplate() const;
  Batch MakeBatch(const std::string& folderName, const std::function<void(int number)>& make);
  bool Has(std::initializer_list<int> wanted) const;
  int Draw(int pool) const;                          // returns the index of a ring in the pool
  void GenerateBonusPart(int length, float offset);  // adds equal rings whose gaps form a winding path

  const std::vector<const PlatformsPoolScriptableObject*>& pools_;
  const TowerConfig& tower_;
  LevelScriptableObject level_;
  float constructAngle_ = 0;  // angle of the next ring; kept for the next level
  std::size_t templateIndex_ = 0;
};

}  // namespace game
