#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/master/data/Economy.h"

namespace game {

struct DiskLuckItemData {  // a slot of the wheel
  using RewardType = DiskLuckReward::RewardType;
  RewardType rewardType = RewardType::CASH;
  Color color;
  std::vector<std::string> sprites;  // cash and tokens have one each for little, some and much
  std::string name = {};
};

// The reward wheel at the end of a tower, of the second mode's or a level's. It turns all the time. When the ball
// lands, the reward is drawn and the wheel comes to rest with it under the ball. Five slots of the same size.
class FinalDiskLuck : public Component {
 public:
  using RewardType = DiskLuckReward::RewardType;
  static constexpr int slotCount = 5;
  static constexpr float slotAngle = 72;
  static float AngleOfSlot(int slot);  // of its middle: from +X toward -Z

  // ---- placed by the author ----
  std::vector<DiskLuckItemData> diskLuckItemDataList;
  std::vector<Ref<GameObject>> diskItems;                     // the slots, each with a renderer
  Template diskLabelPrefab;                                   // a DiskSkillLabel
  float targetRotationSpeed = 25, currentRotationSpeed = 15;  // degrees in each physics step
  float rotationSpeed = 0.015f;                               // share of the difference that each step closes
  bool IsSkipFirstMatch = true;  // it comes anew to the fifth of the turn where it brakes, if it is there already

  // Draws the reward and lets the wheel stop. Set OnStop after the call: it comes once, a second after the stop, with
  // the reward and the kind of the slot under the ball; never when the wheel is destroyed before.
  DiskLuckReward SetTargetIndex();
  std::function<void(const DiskLuckReward&, RewardType)> OnStop;

  void OnBounced(const Contact& contact);                    // at each contact: the slot dips and shines
  void OnHitCollision(const Contact& contact);               // the first contact with a slot stops the wheel
  bool IsStopTriggered() const { return isStopTriggered_; }  // by OnHitCollision
  bool IsStopping() const { return isStopping_; }            // it turns on to where it brakes
  bool IsStopped() const { return isStopped_; }

  // The reward, and the amount of the pay table that it was made from.
  std::pair<DiskLuckReward, int> GetRewardItem() const;
  int GetFinalShuffleSprite(RewardType kind, int baseAmount) const;  // the picture that stands for it; -1 for none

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
  float angle_ = 0, angleBefore_ = 0;  // now and a physics step ago
  int targetIndex_ = 0;                // braking begins in this fifth of the turn
  DiskLuckReward rewardItem_;
  bool isStopTriggered_ = false, isStopping_ = false, isStopped_ = false;
  bool isHeard_ = false;  // from the landing on
  int heardSector_ = 0;
};

}  // namespace game
