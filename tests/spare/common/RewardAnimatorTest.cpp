/*
 * Plays reward animations on a canvas and checks them by time. NewGenericRewardAnimation creates
 * icons below the animator or reuses pooled ones, lets them appear around an origin and then sends
 * them to a target. The fixture listens to the events of the animator: arrivals of single icons
 * fill places_ and scales_, while appeared_ and landed_ count the ends of the two phases for a
 * whole group. The curve tests at the end need no scene.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "spare/common/GenericRewardAnimator.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class Rewards : public KitTest {
 protected:
  // Runs once for the whole suite, and the tests then find the template by its name.
  static void SetUpTestSuite() {
    Templates().Add("Reward icon",
                    [](GameObject& icon) { icon.Add<Picture>().Area().SetLayout(Layout::Center({50, 50})); });
  }
  Rewards() {
    coins_.name = "Coins";
    coins_.reward = Template::Named("Reward icon");
    RewardAnimationScriptable& animation = coins_.rewardAnimation;
    // Appearing and flying take half a second each and the delays a tenth, and the times passed to
    // Run in the tests depend on these numbers.
    animation.timeAppearing = animation.timeGrouping = 0.5f;
    animation.disc.radiusFactor = 100;
    animation.EndScaleAppearing = {1, 1, 1};
    animation.delayAfterAppear = animation.delayBetweenRewards = 0.1f;
    for (RewardCurve* curve : {&animation.scaleAppearing, &animation.speedAppearing, &animation.speedGrouping}) {
      curve->curveTypeIndex = RewardEase::EaseOutQuad;
    }
    animation.scaleGrouping.useCurve = false;
    GenericRewardAnimator::ItemGroupedCompleted.Add(&animator_, [this](ItemToAnimate& item) {
      places_.push_back(item.Get<Rect>()->Center());
      scales_.push_back(item.Place().Scale().x);
    });
    GenericRewardAnimator::OnAppearingCompleted.Add(&animator_, [this](ItemToAnimate& item) {
      ++appeared_;
      EXPECT_EQ(item.fromPosition, item.toPosition) << "the flight must begin where the icon is";
    });
    GenericRewardAnimator::OnGroupedCompleted.Add(&animator_, [this](ItemToAnimate&) { ++landed_; });
  }
  // Pooled icons stay below the animator, so they are counted as well as the moving ones.
  std::size_t IconCount() const { return animator_.Place().Children().size(); }

  GenericRewardAnimator& animator_ = AddObject("Canvas").Add<Canvas>().Area().Object().Add<GenericRewardAnimator>();
  Reward coins_;
  std::vector<Vec2> places_;
  std::vector<float> scales_;
  int appeared_ = 0, landed_ = 0;
};

TEST_F(Rewards, PopOutAndFlyOneAfterAnother) {
  animator_.NewGenericRewardAnimation(coins_, 3, {}, {1000, 900}, 0.2f);
  Run(0.6);
  EXPECT_EQ(appeared_, 0);
  Run(0.15);
  EXPECT_EQ(appeared_, 1);
  const std::vector<Ref<ItemToAnimate>> icons = animator_.Object().FindAllBelow<ItemToAnimate>();
  for (const Ref<ItemToAnimate>& icon : icons) {
    EXPECT_LE(icon->Get<Rect>()->Position().Length(), 120.1f) << "icons must appear within this distance of the origin";
  }
  // At 1.35 seconds one icon has arrived while the others are still on their way, so the group
  // must not count as landed yet.
  Run(0.6);
  EXPECT_EQ(places_.size(), 1u);
  EXPECT_EQ(landed_, 0);
  Run(0.4);
  EXPECT_EQ(landed_, 1);
  EXPECT_THAT(scales_, testing::ElementsAre(1, 1, 1)) << "a disabled scale curve must not change the scale";
  for (const Vec2 place : places_) EXPECT_NEAR((place - Vec2{1000, 900}).Length(), 0, 0.01);
}

TEST_F(Rewards, StartAroundTheOriginWhateverTheirIconsLayout) {
  Templates().Add("Corner icon",
                  [](GameObject& icon) { icon.Add<Picture>().Area().SetLayout(Layout::TopLeft({50, 50}, {8, 8})); });
  coins_.reward = Template::Named("Corner icon");
  // Without a radius the icon appears exactly at the origin, so its place can be compared. After
  // 0.3 of the 0.5 seconds it has not begun to fly.
  coins_.rewardAnimation.disc.radiusFactor = 0;
  animator_.NewGenericRewardAnimation(coins_, 1, {100, -50}, {}, 0);
  Run(0.3);
  const Rect& icon = *animator_.Object().FindAllBelow<ItemToAnimate>().front()->Get<Rect>();
  // The layout puts the pivot at the top left corner, which is at x 0 and the full height, since y
  // grows upwards.
  const Vec2 pivot = icon.ToCanvas({0, icon.Size().y});
  EXPECT_NEAR((pivot - animator_.Get<Rect>()->Center() - Vec2{100, -50}).Length(), 0, 0.01);
}

TEST_F(Rewards, ReuseIconsOfTheSameReward) {
  coins_.rewardAnimation.allTogether = true;
  animator_.rewards = {coins_, coins_};
  // Both rewards use the same template, but icons are pooled by name. Two more coins therefore fit
  // into the three pooled icons, while two gems need new ones, which makes five.
  animator_.rewards[1].name = "Gems";
  animator_.NewGenericRewardAnimation("Coins", 3, {}, {}, 0);
  Run(1.2);
  EXPECT_EQ(landed_, 1);
  animator_.NewGenericRewardAnimation(0, 2, {}, {}, 0);
  EXPECT_EQ(IconCount(), 3u);
  animator_.NewGenericRewardAnimation(1, 2, {}, {}, 0);
  EXPECT_EQ(IconCount(), 5u);
  // Disabling removes the icons and ends the running animations without reporting them, so landed_
  // stays 1.
  animator_.SetEnabled(false);
  EXPECT_EQ(IconCount(), 0u);
  Run(2);
  EXPECT_EQ(landed_, 1);
}

TEST_F(Rewards, ContinueWhenOneIconIsDestroyed) {
  GenericRewardAnimator::ItemAppearingCompleted.Add(&animator_, [this](ItemToAnimate& item) {
    // The count is 3 until the first icon goes, so one icon is destroyed, in the middle of its own
    // event. The other two must still finish the group.
    if (IconCount() == 3) item.Object().Destroy();
  });
  animator_.NewGenericRewardAnimation(coins_, 3, {}, {}, 0);
  Run(2);
  EXPECT_EQ(places_.size(), 2u);
  EXPECT_EQ(landed_, 1);
}

TEST_F(Rewards, ContinueWhenAnIconIsDestroyedBeforeItsFlight) {
  animator_.NewGenericRewardAnimation(coins_, 4, {}, {}, 0.2f);
  Run(0.1);
  animator_.Place().Children()[0]->Object().Destroy();
  Run(0.75);
  EXPECT_EQ(appeared_, 1);
  // One of the four icons went while appearing, so index 2 is the last of the three left. It goes
  // before its flight, and two icons arrive.
  animator_.Place().Children()[2]->Object().Destroy();
  Run(1);
  EXPECT_EQ(places_.size(), 2u);
  EXPECT_EQ(landed_, 1);
}

TEST_F(Rewards, WithoutANameAreDistinguishedByTheirIcon) {
  Templates().Add("Gem icon", [](GameObject& icon) { icon.Add<Picture>().Area(); });
  coins_.name = "";
  animator_.NewGenericRewardAnimation(coins_, 1, {}, {}, 0);
  Run(2);
  EXPECT_EQ(landed_, 1);
  coins_.reward = Template::Named("Gem icon");
  animator_.NewGenericRewardAnimation(coins_, 1, {}, {}, 0);
  EXPECT_EQ(IconCount(), 2u) << "the pooled coin icon must not be used for a gem";
}

TEST_F(Rewards, WithNothingToShowCreateNoIcons) {
  animator_.NewGenericRewardAnimation(coins_, 0, {}, {}, 0);
  // The animator's own list of rewards is not filled here, so neither an index nor a name can find
  // one.
  animator_.NewGenericRewardAnimation(0, 3, {}, {}, 0);
  animator_.NewGenericRewardAnimation("", 3, {}, {}, 0);
  EXPECT_EQ(IconCount(), 0u);
}

TEST_F(Rewards, OnAnInactiveAnimatorCreateNoIcons) {
  animator_.Object().SetActive(false);
  animator_.NewGenericRewardAnimation(coins_, 3, {}, {}, 0);
  animator_.Object().SetActive(true);
  EXPECT_EQ(IconCount(), 0u);
  // No entry may be left behind, or the animation could begin once the object is active again.
  EXPECT_TRUE(animator_.genericRewards.empty());
}

TEST(RewardCurves, StartAndEndAtTheirValues) {
  for (int i = 1; i <= static_cast<int>(RewardEase::EaseInOutElastic); ++i) {
    RewardCurve curve{.curveTypeIndex = static_cast<RewardEase>(i)};
    // The tolerance accepts curves that come close to their end values without meeting them
    // exactly.
    EXPECT_NEAR(curve.At(0), 0, 0.01) << i;
    EXPECT_NEAR(curve.At(1), 1, 0.01) << i;
    curve.reversed = true;
    EXPECT_NEAR(curve.At(0), 1, 0.01) << i;
  }
  EXPECT_EQ((RewardCurve{.curveTypeIndex = static_cast<RewardEase>(99)}.At(0.3f)), 0.3f)
      << "an unknown type must give a linear curve";
  // At one half the cubic curve gives 0.5 to the third power, 0.125, and the quintic one 1 minus
  // 0.5 to the fifth, 0.96875.
  EXPECT_NEAR((RewardCurve{.curveTypeIndex = RewardEase::EaseInCubic}.At(0.5f)), 0.125f, 1e-5);
  EXPECT_NEAR((RewardCurve{.curveTypeIndex = RewardEase::EaseOutQuint}.At(0.5f)), 0.96875f, 1e-5);
}

}  // namespace
}  // namespace game
