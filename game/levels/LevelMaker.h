#pragma once
#include <vector>

#include "game/levels/LevelScriptableObject.h"

namespace game {
struct LevelTemplateScriptableObject;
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

 private:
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
};

}  // namespace game
