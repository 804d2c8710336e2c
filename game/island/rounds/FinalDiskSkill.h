#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

struct DiskSkillItemData {  // a reward on the disk
  enum class SkillCategory { ATTACK, STEAL, ENERGY, COIN, TOKEN };
  int piece = 1;            // number of covered segments
  std::string name = {};    // label
  int amount = 0;           // before it is multiplied by the bet
  std::string sprite = {};  // above the label; may be empty
  Color color = {};
  SkillCategory category = SkillCategory::COIN;
};

struct DiskSkillData {  // a layout of rewards that covers the disk
  std::vector<DiskSkillItemData> diskSkillItemDataList;
};

struct DiskSkillOddInfo {
  const DiskSkillData* diskSkillData = nullptr;  // lives as long as the program
  float percent = 0;                             // probability, 0 to 1
};

// A reward disk at the end of the second mode's tower. It does not spin like the wheel of FinalDiskLuck: the player
// wins the reward that the ball lands on.
class FinalDiskSkill : public Component {
 public:
  static constexpr float segmentAngle = 45;

  // ---- set in the scene ----
  std::vector<DiskSkillOddInfo> diskSkillOddInfoList;
  std::vector<Ref<GameObject>> diskItems;  // the segments; each has a renderer
  Template diskSkillLabelPrefab;           // has a DiskSkillLabel; may be unset

  const DiskSkillItemData* OnHitCollision(const Contact& contact) const;  // null if no segment was hit
  const DiskSkillData* GetDiskSkillData() const;                          // a random layout, by probability

 private:
  void OnStart() override;
  void AddLabel(const DiskSkillItemData& item, float angle);
  std::vector<const DiskSkillItemData*> rewards_;  // for each segment
};

}  // namespace game
