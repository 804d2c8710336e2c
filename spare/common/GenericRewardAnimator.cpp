/*
 * Moves copies of a reward's object in two timed phases: out to random places around a start
 * point, then on to a shared destination. NewGenericRewardAnimation places the copies and starts
 * the Animate routine, which decides when each phase begins, while ItemToAnimate::OnFrame does the
 * motion and reports its end to the animator. The icons of one call share one GenericReward, whose
 * compt tells when the last of them has finished. Landed icons are switched off and kept in
 * readyItems_ for later calls with the same reward. Clear stops everything without raising the
 * completion events.
 */
#include "spare/common/GenericRewardAnimator.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Rect.h"
#include "game/common/helpers/CanvasPlace.h"

namespace game {

// ---- one icon ----

void ItemToAnimate::Begin(Phase next, Vec2 position, Vec3 startScale) {
  phase_ = next;
  elapsed_ = 0;
  fromPosition = Get<Rect>()->Position();
  toPosition = position;
  fromScale_ = startScale;
}

void ItemToAnimate::Appear(Vec2 position) {
  Begin(Phase::Appearing, position, genericReward->reward.rewardAnimation.StartScaleAppearing);
}
void ItemToAnimate::Fly() {
  const Vec3 scale = genericReward->reward.rewardAnimation.EndScaleAppearing;
  // The appearing phase leaves the scale alone if its scale curve is off, and the icon was placed
  // with scale 0, so the flight sets its own starting scale.
  Place().SetScale(scale);
  Begin(Phase::Grouping, PositionAt(*Get<Rect>(), genericReward->destination), scale);
}

void ItemToAnimate::OnFrame() {
  if (phase_ == Phase::Idle) return;
  const RewardAnimationScriptable& animation = genericReward->reward.rewardAnimation;
  const bool appears = phase_ == Phase::Appearing;
  const RewardCurve& speed = appears ? animation.speedAppearing : animation.speedGrouping;
  const RewardCurve& scale = appears ? animation.scaleAppearing : animation.scaleGrouping;
  const Vec3 toScale = appears ? animation.EndScaleAppearing : animation.EndScaleGrouping;
  const float seconds = appears ? animation.timeAppearing : animation.timeGrouping;

  elapsed_ += Clock::FrameTime();
  const bool isOver = elapsed_ >= seconds;
  // At the end the factor is exactly 1, whatever the curve returns, so the icon stops on its
  // target. With 0.5 seconds, 0.25 elapsed gives curve.At(0.5); a duration of 0 is over at once
  // and never divides.
  const auto progress = [&](const RewardCurve& curve) { return isOver ? 1 : curve.At(elapsed_ / seconds); };
  if (speed.useCurve) Get<Rect>()->SetPosition(fromPosition + (toPosition - fromPosition) * progress(speed));
  if (scale.useCurve) Place().SetScale(fromScale_ + (toScale - fromScale_) * progress(scale));
  if (isOver) End();
}

void ItemToAnimate::End() {
  // The animator is looked up on the direct parent, so an icon must not be moved below another
  // object.
  const Ref<GenericRewardAnimator> animator = Place().Parent()->Get<GenericRewardAnimator>();
  // Idle is set before the events, so that a phase started by a handler is not overwritten.
  if (std::exchange(phase_, Phase::Idle) == Phase::Appearing) {
    fromPosition = Get<Rect>()->Position();  // the flight starts here
    animator->AppearingCompleted(*this);
  } else {
    animator->GroupingCompleted(*this);
  }
}

// ---- all icons ----

void GenericRewardAnimator::NewGenericRewardAnimation(int index, int quantity, Vec2 origin, Vec2 destination,
                                                      float delay) {
  if (index < 0 || index >= static_cast<int>(rewards.size())) return;
  NewGenericRewardAnimation(rewards[static_cast<std::size_t>(index)], quantity, origin, destination, delay);
}
void GenericRewardAnimator::NewGenericRewardAnimation(const std::string& rewardName, int quantity, Vec2 origin,
                                                      Vec2 destination, float delay) {
  const auto found = std::ranges::find(rewards, rewardName, &Reward::name);
  if (rewardName.empty() || found == rewards.end()) return;
  NewGenericRewardAnimation(*found, quantity, origin, destination, delay);
}

void GenericRewardAnimator::NewGenericRewardAnimation(const Reward& reward, int quantity, Vec2 origin, Vec2 destination,
                                                      float delay) {
  if (quantity < 1) return;
  const auto running = std::make_shared<GenericReward>(reward, quantity, destination, quantity);
  const Rect& area = *Get<Rect>();
  // For an area of 200 x 100 and an origin of (10, 0), the point given to ToCanvas is (110, 50).
  const Vec2 start = area.ToCanvas(area.Size() * 0.5f + origin);
  Items items;
  for (int i = 0; i < quantity; ++i) {
    Ref<ItemToAnimate> item = TakeReady(reward);
    if (!item) item = reward.reward.Copy(Place()).Add<ItemToAnimate>();
    item->genericReward = running;
    item->Get<Rect>()->SetPosition(PositionAt(*item->Get<Rect>(), start));
    // Stays invisible until Appear, also during the delay.
    item->Place().SetScale(0);
    item->Object().SetActive(true);
    items.push_back(item);
  }
  genericRewards.push_back(running);
  if (!StartRoutine(Animate(running, items, delay)).IsRunning()) Clear();  // an inactive object runs no routines
}

Ref<ItemToAnimate> GenericRewardAnimator::TakeReady(const Reward& reward) {
  // Searches from the newest icon to the oldest. The name and the object must both match, because
  // the icon keeps the look of the reward it was copied from.
  for (std::size_t i = readyItems_.size(); i-- > 0;) {
    const Ref<ItemToAnimate> item = readyItems_[i];
    if (!item) continue;
    const Reward& shown = item->genericReward->reward;
    if (shown.name != reward.name || shown.reward != reward.reward) continue;
    readyItems_.erase(readyItems_.begin() + static_cast<std::ptrdiff_t>(i));
    return item;
  }
  return nullptr;
}

static float DrawRadius(const RewardAnimationScriptable::Disc& disc) {
  return Random::OfDecoration().Between(disc.radiusMin, disc.radiusMax) * disc.radiusFactor;
}

// Returns a place on a ring around the center, at some angle from the last place.
static Vec2 DispersionPoint(Vec2 center, Vec2 last, int count, const RewardAnimationScriptable& animation) {
  // With 4 icons and a dispersion of 0.1, the turn is 90 degrees plus 0 to 36. The count is at
  // least 2 here, since the first icon does not use this function.
  const float turn = 360 / static_cast<float>(count) + Random::OfDecoration().Between(0.0f, animation.dispersion * 360);
  const Vec2 way = last - center;
  const Vec3 turned = Rotation::Around(Vec3::Forward, -turn) * Vec3{way.x, way.y, 0}.Normalized();
  return center + Vec2{turned.x, turned.y} * DrawRadius(animation.disc);
}

// Leaves out destroyed icons, so that the reward does not wait for them.
static void ForgetDestroyed(std::vector<Ref<ItemToAnimate>>& items, GenericReward& reward) {
  std::erase(items, nullptr);
  // Also refills the count before the flight: if 2 of 5 icons are gone, both numbers become 3.
  reward.quantity = reward.compt = static_cast<int>(items.size());
}

Routine GenericRewardAnimator::Animate(std::shared_ptr<GenericReward> reward, Items items, float delay) {
  const RewardAnimationScriptable& animation = reward->reward.rewardAnimation;
  co_await Seconds(delay);
  ForgetDestroyed(items, *reward);
  Vec2 last;
  for (std::size_t i = 0; i < items.size(); ++i) {
    const Vec2 center = items[i]->Get<Rect>()->Position();
    last = i == 0 ? center + Random::OfDecoration().InUnitDisc() * DrawRadius(animation.disc)
                  : DispersionPoint(center, last, reward->quantity, animation);
    items[i]->Appear(last);
  }
  // Waits by time, not for the completion events, so the durations must match those used in
  // OnFrame.
  co_await Seconds(animation.timeAppearing);
  co_await Seconds(animation.delayAfterAppear);
  ForgetDestroyed(items, *reward);
  for (const Ref<ItemToAnimate>& item : items) {
    if (!item) {
      // This icon was destroyed while earlier ones took off, and will never report its landing.
      --reward->compt;
      continue;
    }
    item->Fly();
    if (!animation.allTogether) co_await Seconds(animation.delayBetweenRewards);
  }
}

// Counts an icon that has finished its phase. Returns true if it was the last one.
static bool CountDown(GenericReward& reward) {
  // With a quantity of 3, the third call returns true and sets the count back to 3 for the next
  // phase.
  if (--reward.compt > 0) return false;
  reward.compt = reward.quantity;
  return true;
}

void GenericRewardAnimator::AppearingCompleted(ItemToAnimate& item) {
  ItemAppearingCompleted.Raise(item);
  if (CountDown(*item.genericReward)) OnAppearingCompleted.Raise(item);
}

void GenericRewardAnimator::GroupingCompleted(ItemToAnimate& item) {
  ItemGroupedCompleted.Raise(item);
  if (CountDown(*item.genericReward)) {
    // Removed before the event, so handlers no longer find this reward among the running ones.
    std::erase(genericRewards, item.genericReward);
    OnGroupedCompleted.Raise(item);
  }
  item.Place().SetScale(1);
  item.Object().SetActive(false);
  // Stored after the events, so an animation started by a handler cannot take this icon while it
  // is still in use.
  readyItems_.push_back(item);
}

void GenericRewardAnimator::Clear() {
  // Stopped first, so that no routine goes on with icons destroyed below.
  StopRoutines();
  readyItems_.clear();
  genericRewards.clear();
  // Every child is destroyed, so nothing but icons should be placed under this object. The loop
  // uses a copy of the list, which destruction may change.
  for (Transform* icon : std::vector(Place().Children())) icon->Object().Destroy();
}

}  // namespace game
