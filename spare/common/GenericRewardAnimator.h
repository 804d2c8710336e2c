#pragma once
#include <memory>
#include <vector>

#include "base/Event.h"
#include "base/Routine.h"
#include "spare/common/RewardAnimation.h"

namespace game {
class GenericRewardAnimator;

// A reward whose icons are moving.
struct GenericReward {
  Reward reward;
  int quantity = 0;
  Vec2 destination;  // on the canvas
  int compt = 0;     // number of icons that have not finished the current phase
};

// Flies one reward icon to the counter.
class ItemToAnimate : public Component {
 public:
  std::shared_ptr<GenericReward> genericReward;
  Vec2 fromPosition, toPosition;  // start and end of the current phase, as positions of the icon's Rect

  void Appear(Vec2 position);
  void Fly();

 private:
  friend class GenericRewardAnimator;
  enum class Phase { Idle, Appearing, Grouping };
  void OnFrame() override;
  void Begin(Phase next, Vec2 position, Vec3 startScale);
  void End();

  Phase phase_ = Phase::Idle;
  float elapsed_ = 0;
  Vec3 fromScale_;
};

// Lets the icons of a reward appear around a point of this object's area, and then flies them to the counter.
class GenericRewardAnimator : public Component {
 public:
  using Callback = Event<ItemToAnimate&>;
  inline static Callback ItemAppearingCompleted, ItemGroupedCompleted;  // raised for each icon
  inline static Callback OnAppearingCompleted, OnGroupedCompleted;      // raised with the last icon of a reward

  std::vector<Reward> rewards;
  std::vector<std::shared_ptr<GenericReward>> genericRewards;  // rewards that are being animated

  // `origin` is relative to the middle of the area, `destination` is a point as from Rect::ToCanvas, and `delay` is in
  // seconds.
  void NewGenericRewardAnimation(const Reward& reward, int quantity, Vec2 origin, Vec2 destination, float delay);
  void NewGenericRewardAnimation(int index, int quantity, Vec2 origin, Vec2 destination, float delay);
  void NewGenericRewardAnimation(const std::string& rewardName, int quantity, Vec2 origin, Vec2 destination,
                                 float delay);
  void Clear();  // destroys all icons

 private:
  friend class ItemToAnimate;
  using Items = std::vector<Ref<ItemToAnimate>>;
  void OnDisabled() override { Clear(); }
  Ref<ItemToAnimate> TakeReady(const Reward& reward);
  Routine Animate(std::shared_ptr<GenericReward> reward, Items items, float delay);
  void AppearingCompleted(ItemToAnimate& item);
  void GroupingCompleted(ItemToAnimate& item);

  Items readyItems_;
};

// Holds the objects and numbers of a scene in which rewards are tested.
class Control : public Component {
 public:
  Ref<Rect> origin, destination;
  Reward coin, gem;
  int coinQuantity = 0, coinTextQuantity = 0;
  int gemQuantity = 0, gemTextQuantity = 0;
};

}  // namespace game
