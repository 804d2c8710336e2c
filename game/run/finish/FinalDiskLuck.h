#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/parts/islanddata/Economy.h"

namespace game {

struct DiskLuckItemData {  // One slot of the wheel.
  using RewardType = DiskLuckReward::RewardType;
  RewardType rewardType = RewardType::CASH;
  Color color;
  std::vector<std::string> sprites;  // cash and tokens have three pictures: for a small, a medium and a large amount
  std::string name = {};
};

// The reward wheel at the end of a tower, in the second mode or in a level. It turns all the time. When the ball lands,
// the wheel draws the reward and stops with the slot of this reward under the ball.
class FinalDiskLuck : public Component {
 public:
  using RewardType = DiskLuckReward::RewardType;
  static constexpr int slotCount = 5;
  static constexpr float slotAngle = 72;
  static float AngleOfSlot(int slot);  // angle of the middle of the slot, from +X toward -Z

  // ---- set in the scene ----
  std::vector<DiskLuckItemData> diskLuckItemDataList;
  std::vector<Ref<GameObject>> diskItems;                     // the slots; each has a renderer
  Template diskLabelPrefab;                                   // has a DiskSkillLabel
  float targetRotationSpeed = 25, currentRotationSpeed = 15;  // degrees per physics step
  float rotationSpeed = 0.015f;  // share of the difference between both speeds that each step closes
  // True: if the wheel is already in the fifth of the turn where it should brake, it brakes one turn later.
  bool IsSkipFirstMatch = true;

  // Draws the reward and stops the wheel. OnStop is called once, a second after the stop, with the reward and the kind
  // of the slot under the ball. It is not called if the wheel is destroyed before.
  DiskLuckReward SetTargetIndex();
  std::function<void(const DiskLuckReward&, RewardType)> OnStop;

  void OnBounced(const Contact& contact);                    // call at each contact; the slot dips and shines
  void OnHitCollision(const Contact& contact);               // calls SetTargetIndex at the first contact with a slot
  bool IsStopTriggered() const { return isStopTriggered_; }  // true from the first contact with a slot on
  bool IsStopping() const { return isStopping_; }  // true while the wheel turns on to the place where it brakes
  bool IsStopped() const { return isStopped_; }

  // Draws a reward. Also returns the amount in the pay table from which the reward was calculated.
  std::pair<DiskLuckReward, int> GetRewardItem() const;
  // Returns which picture of its slot shows this reward. `baseAmount`: from GetRewardItem. For SYMBOL, returns -1 if
  // the pay table lacks the amount.
  int GetFinalShuffleSprite(RewardType kind, int baseAmount) const;

 private:
  void OnStart() override;
  void OnPhysicsStep() override;
  void OnLateFrame() override;
  void OnDestroyed() override { OnStop = nullptr; }

  void AddLabel(int slot);
  float WorldAngle() const;
  int SlotOf(RewardType kind) const;
  Ref<GameObject> TouchedSlot(const Contact& contact) const;
  void Report();

  std::vector<Ref<class DiskSkillLabel>> labels_;
  float angle_ = 0, angleBefore_ = 0;  // now, and one physics step ago
  int targetIndex_ = 0;                // the wheel begins to brake in this fifth of the turn
  DiskLuckReward rewardItem_;
  bool isStopTriggered_ = false, isStopping_ = false, isStopped_ = false;
  bool isHeard_ = false;  // plays a click at each slot; true after the landing
  int heardSector_ = 0;
};

}  // namespace game
