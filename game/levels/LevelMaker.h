#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/levels/LevelScriptableObject.h"
#include "game/levels/LevelTemplateScriptableObject.h"

namespace game {
struct PlatformsPoolScriptableObject;
struct TowerConfig;

// Makes new levels of ready-made rings, for authors: see ./levels. It draws from the shared dice. A level for which
// there are no rings is empty, with a line in the log.
class LevelMaker {
 public:
  LevelMaker(const std::vector<const PlatformsPoolScriptableObject*>& rings, const TowerConfig& curve)
      : pools_(rings), tower_(curve) {}

  LevelScriptableObject FromTemplate(const LevelTemplateScriptableObject& wanted);
  LevelScriptableObject Legacy(int index);  // as hard as the tower's own level at that place
  LevelScriptableObject Boss();
  LevelScriptableObject Bonus();

  // Many at once. Their numbers go on from batch to batch.
  std::string groupName;
  int fileNameStartAt = 0;  // the number of the next level
  int numberOfLevels = 10;
  std::vector<LevelTemplateScriptableObject> templatesComposition;  // take turns

  struct Batch {
    std::string folderName;
    std::vector<LevelScriptableObject> levels;
  };
  Batch GenerateLevelsFromTemplate();
  Batch GenerateLegacyLevels();  // a run as long as the template says, a level like the tower's own, and so on
  Batch GenerateBossLevels();
  Batch GenerateASMRLevels();

 private:
  bool HasTemplate() const;
  Batch MakeBatch(const std::string& folderName, const std::function<LevelScriptableObject(int number)>& make);
  void Begin();
  bool Has(std::initializer_list<int> wanted) const;
  int Draw(int pool) const;  // the place of a ring in it
  void AddPlatform(int pool, int id, float offset);
  void AddBoost(float height);
  void GenerateBonusPart(int length, float offset);  // rings in a soft curve
  void GenerateStairs(int pool, int id, int length, float angle, float offset, float lastOffset);

  const std::vector<const PlatformsPoolScriptableObject*>& pools_;
  const TowerConfig& tower_;
  LevelScriptableObject level_;
  float constructAngle_ = 0;
  std::size_t templateIndex_ = 0;
};

}  // namespace game
