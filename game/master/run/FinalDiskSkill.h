#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {

struct DiskSkillItemData {  // a reward on the disk
  enum class SkillCategory { ATTACK, STEAL, ENERGY, COIN, TOKEN };
  int piece = 1;            // segments that it covers
  std::string name = {};    // written on it
  int amount = 0;           // whatever the bet
  std::string sprite = {};  // above its name; may be missing
  Color color = {};
  SkillCategory category = SkillCategory::COIN;
};

struct DiskSkillData {  // which rewards lie where; together they cover the disk
  std::vector<DiskSkillItemData> diskSkillItemDataList;
};

struct DiskSkillOddInfo {
  const DiskSkillData* diskSkillData = nullptr;  // lives as long as the game
  float percent = 0;                             // its chance, 0 to 1
};

// The other end of the second mode's tower: it stands still, and the player gets what the ball lands on.
class FinalDiskSkill : public Component {
 public:
  static constexpr float segmentAngle = 45;

  // ---- placed by the author ----
  std::vector<DiskSkillOddInfo> diskSkillOddInfoList;
  std::vector<Ref<GameObject>> diskItems;  // the segments, each with a renderer
  Template diskSkillLabelPrefab;           // a DiskSkillLabel; none: the colours say enough

  const DiskSkillItemData* OnHitCollision(const Contact& contact) const;  // null when it hit no segment
  const DiskSkillData* GetDiskSkillData() const;                          // any of them, by their chances

 private:
  void OnStart() override;
  void AddLabel(const DiskSkillItemData& item, float angle);
  std::vector<const DiskSkillItemData*> rewards_;  // of each segment
};

}  // namespace game
