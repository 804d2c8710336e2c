/*
 * Picks one reward layout at random when the disk starts, paints its rewards onto consecutive
 * segments and places a label over each reward's block. OnStart fills rewards_ so that its index
 * matches that of diskItems, and OnHitCollision uses this shared index to turn a contact into a
 * reward. The rewards are pointers into the layout's list, so that list must stay unchanged as
 * long as the disk is in use.
 */
#include "game/island/rounds/FinalDiskSkill.h"

#include <cmath>
#include <numbers>

#include "base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/run/finish/DiskSkillLabel.h"

namespace game {

const DiskSkillData* FinalDiskSkill::GetDiskSkillData() const {
  // Compares the draw with a running sum: for 0.5, 0.3 and 0.2, a draw of 0.6 passes 0.5 and stops
  // at 0.8, the second layout.
  const auto draw = static_cast<float>(Random::Shared().Real());
  float sum = 0;
  for (const DiskSkillOddInfo& odds : diskSkillOddInfoList) {
    sum += odds.percent;
    if (draw <= sum) return odds.diskSkillData;
  }
  // Reached if the probabilities add up to less than the draw; the first layout then fills the
  // remainder.
  return diskSkillOddInfoList.empty() ? nullptr : diskSkillOddInfoList.front().diskSkillData;
}

void FinalDiskSkill::OnStart() {
  const DiskSkillData* const layout = GetDiskSkillData();
  if (!layout) return;
  Place().SetRotation({});  // rewards always begin on the same side, whatever the tower's rotation
  for (const DiskSkillItemData& item : layout->diskSkillItemDataList) {
    const auto first = static_cast<float>(rewards_.size()), pieces = static_cast<float>(item.piece);
    // Pieces beyond the last segment are dropped, which keeps each index of rewards_ valid for
    // diskItems.
    for (int i = 0; i < item.piece && rewards_.size() < diskItems.size(); ++i) {
      const Ref<Renderer> look = diskItems[rewards_.size()]->Get<Renderer>();
      for (const char* part : {"_SpecColor", "_ColorMain", "_MidColor"}) {
        if (look) look->overrides.SetColor(part, item.color);
      }
      rewards_.push_back(&item);
    }
    // The middle of the block: two pieces after one covered segment give 45 + 22.5 = 67.5 degrees,
    // halfway between segments at 45 and 90.
    if (diskSkillLabelPrefab) AddLabel(item, first * segmentAngle + (pieces - 1) * segmentAngle / 2);
  }
}

// `angle` runs from +X towards +Z.
void FinalDiskSkill::AddLabel(const DiskSkillItemData& item, float angle) {
  constexpr float radius = 7, degree = std::numbers::pi_v<float> / 180;
  GameObject& object = diskSkillLabelPrefab.Copy(Place());
  const float height = object.Place().LocalPosition().y;
  const Vec3 position = {radius * std::cos(angle * degree), height, radius * std::sin(angle * degree)};
  object.Place().SetLocalPosition(position);
  // The last turn works out as `angle` + 90: a label at 45 degrees is turned by 135.
  object.Place().SetLocalRotation(Rotation::Euler(90, 0, std::atan2(position.x, -position.z) / degree));
  const bool isCoin = item.category == DiskSkillItemData::SkillCategory::COIN;
  object.Get<DiskSkillLabel>()->SetData(
      {{.kind = isCoin ? DiskLuckReward::RewardType::CASH : DiskLuckReward::RewardType::TOKEN,
        .pictures = {{item.name, item.sprite}}}});
}

const DiskSkillItemData* FinalDiskSkill::OnHitCollision(const Contact& contact) const {
  // The collider may belong to a child of a segment, so the search climbs through the parents
  // until one matches.
  for (Ref<Transform> at = contact.other ? Ref<Transform>(contact.other->Place()) : nullptr; at; at = at->Parent()) {
    for (std::size_t i = 0; i < rewards_.size(); ++i) {
      if (diskItems[i] == Ref<GameObject>(at->Object())) return rewards_[i];
    }
  }
  return nullptr;
}

}  // namespace game
