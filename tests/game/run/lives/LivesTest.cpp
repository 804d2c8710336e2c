/*
 * Tests the count of lives and the view that shows them as hearts. Some tests go through
 * LifeSystemManager, others raise OnLifeUsed with the number of lives left and need no manager. A
 * lost life starts an animation that also slows the game, so several tests check what happens when
 * it is interrupted, repeated or never allowed to start. Most views are built on an inactive
 * object and activated once their fields are filled, because a component on an active object wakes
 * up as soon as it is added.
 */
#include "engine/platform/Clock.h"
#include "engine/ui/Group.h"
#include "engine/ui/Rect.h"
#include "game/common/config/Config.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/GamePause.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/lives/LifeSystemView.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class Lives : public KitTest {
 protected:
  // The time scale is global, and a test may end while the slow motion is still running.
  ~Lives() override { Clock::SetTimeScale(1); }
};

TEST_F(Lives, AreLostOneByOne) {
  LifeSystemManager& lives = AddObject("Lives").Add<LifeSystemManager>();
  std::vector<bool> survives;
  for (int hit = 0; hit < 3; ++hit) {
    // Asked before the hit, with 3, 2 and 1 lives left: the last life does not count as one that
    // can be spent to survive.
    survives.push_back(lives.HasLife());
    lives.UseLife(lives.HasLife());
  }
  EXPECT_THAT(survives, testing::ElementsAre(true, true, false));
  lives.ResetForNewLevel();
  EXPECT_EQ(lives.GetLives(), 3);
  EXPECT_FALSE(lives.IsEnabled());  // ordinary levels have no lives
}

TEST_F(Lives, AReviveRestoresOneLife) {
  ReviveManager& revives = AddObject("Revives").Add<ReviveManager>();
  LifeSystemManager& lives = AddObject("Lives").Add<LifeSystemManager>();
  // Lets both components start before the revive is raised.
  Run(0.01);
  revives.OnRevive.Raise();
  EXPECT_EQ(lives.GetLives(), 3);  // a revive does not add lives beyond those that the player had
  for (int hit = 0; hit < 3; ++hit) lives.UseLife(false);
  // Three hits have left no life, so the revive gives one back and does not refill all three.
  revives.OnRevive.Raise();
  EXPECT_EQ(lives.GetLives(), 1);
}

// Starts with the slow motion of a lost life under way, so that its tests can interrupt it.
class LostLife : public Lives {
 protected:
  LostLife() {
    view_ = AddObject("View");
    view_->SetActive(false);
    LifeSystemView& hearts = view_->Add<LifeSystemView>();
    hearts.groupUI = view_->AddChild("Hearts");
    for (int i = 0; i < 3; ++i) hearts.hearts.push_back(hearts.groupUI->AddChild("Heart").Place());
    view_->SetActive(true);
    hearts.enabled = true;
    LifeSystemManager::OnLifeUsed.Raise(2);
    Run(0.2);
    // Without this check the tests below could pass although time was never slowed.
    EXPECT_LT(Clock::TimeScale(), 0.95f);
  }
  Ref<GameObject> view_;
};

TEST_F(LostLife, RestoresTheTimeScaleWhenItsViewIsDestroyed) {
  // The animation can no longer reach its end, where time would return to normal, so the
  // destruction has to restore it.
  view_->Destroy();
  EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(Lives, KeepTheSizeOfTheirHearts) {
  LifeSystemManager& manager = AddObject("Lives").Add<LifeSystemManager>();
  GameObject& object = AddObject("View");
  object.SetActive(false);
  LifeSystemView& view = object.Add<LifeSystemView>();
  view.groupUI = object.AddChild("Hearts");
  for (int i = 0; i < 3; ++i) view.hearts.push_back(view.groupUI->AddChild("Heart").Place());
  // A size other than 1 shows whether the heart gets its own scale back and not just a default.
  view.hearts[2]->SetScale(2);
  object.SetActive(true);
  view.enabled = true;
  // With two lives left the heart at index 2 is the one that shrinks to nothing.
  manager.UseLife(false);
  Run(3);
  EXPECT_EQ(view.hearts[2]->Scale().x, 0);
  manager.ResetForNewLevel();
  // The view refreshes its hearts on this event, so the manager has to be back at three lives
  // before it.
  Base::OnBaseInitialized.Raise();
  EXPECT_EQ(view.hearts[2]->Scale().x, 2);
}

TEST_F(Lives, HeartsMayBeAssignedAfterTheViewWakesUp) {
  AddObject("Lives").Add<LifeSystemManager>();
  // This object is active, so the view wakes up before it has a group or hearts. Sizes noted at
  // that moment alone would miss them, and the event below must not set a wrong scale.
  LifeSystemView& view = AddObject("View").Add<LifeSystemView>();
  view.groupUI = AddObject("Hearts");
  view.hearts = {view.groupUI->AddChild("Heart").Place()};
  view.hearts[0]->SetScale(2);
  Base::OnBaseInitialized.Raise();
  EXPECT_EQ(view.groupUI->Place().Scale().x, 1);
  EXPECT_EQ(view.hearts[0]->Scale().x, 2);
}

TEST_F(Lives, TheBrokenHeartOfASecondHitIsShownToItsEnd) {
  AddObject("Lives").Add<LifeSystemManager>();
  GameObject& object = AddObject("View");
  object.SetActive(false);
  LifeSystemView& view = object.Add<LifeSystemView>();
  view.groupUI = object.AddChild("Hearts");
  for (int i = 0; i < 3; ++i) view.hearts.push_back(view.groupUI->AddChild("Heart").Place());
  // One effect serves all the hearts, so the end of an earlier animation could hide it during a
  // later one.
  view.heartBreakFX = object.AddChild("Broken").Place();
  object.SetActive(true);
  view.enabled = true;
  const auto hit = [&](int left, double seconds) {
    LifeSystemManager::OnLifeUsed.Raise(left);
    // Waits by game time in small steps, because a hit slows the game and a single Run might cover
    // less of it.
    for (const double end = Clock::GameTime() + seconds; Clock::GameTime() < end;) Run(0.01);
  };
  hit(2, 0.6);
  // The effect is now 0.9 seconds old counted from the first hit but 0.3 from the second, and the
  // second one decides.
  hit(1, 0.3);  // the animation of the first heart would be over by now
  EXPECT_TRUE(view.heartBreakFX->Object().IsActive());
  // No heart belongs to -1, so this hit must not keep the effect alive; that of the second hit is
  // over after 0.9 seconds.
  hit(-1, 0.6);
  EXPECT_FALSE(view.heartBreakFX->Object().IsActive());
}

TEST_F(Lives, ASecondHitFlashesAgain) {
  GameObject& object = AddObject("View");
  object.SetActive(false);
  LifeSystemView& view = object.Add<LifeSystemView>();
  view.groupUI = object.AddChild("Hearts");
  for (int i = 0; i < 3; ++i) view.hearts.push_back(view.groupUI->AddChild("Heart").Place());
  view.hitVignette = object.AddChild("Danger").Add<Group>();
  object.SetActive(true);
  view.enabled = true;
  LifeSystemManager::OnLifeUsed.Raise(2);
  Run(0.3);
  EXPECT_LT(view.hitVignette->Alpha(), 0.6f);
  // The vignette has faded below 0.6; the new hit must start it afresh and not let the old fade go
  // on.
  LifeSystemManager::OnLifeUsed.Raise(1);
  Run(0.03);
  EXPECT_GT(view.hitVignette->Alpha(), 0.8f);
}

TEST_F(Lives, AnInactiveViewChangesNeitherSizeNorTimeScale) {
  GameObject& object = AddObject("View");
  object.SetActive(false);
  LifeSystemView& view = object.Add<LifeSystemView>();
  view.groupUI = AddObject("Hearts");
  view.hearts.resize(3);
  // The view has not yet noted the size of its group, so suspending must not write back an unset
  // scale such as 0.
  view.SuspendForLevelTransition();  // before the view was first shown
  object.SetActive(true);
  EXPECT_EQ(view.groupUI->Place().Scale().x, 1);
  view.enabled = true;
  object.SetActive(false);
  // An inactive view could not play the animation to its end, so it must not slow the game in the
  // first place.
  LifeSystemManager::OnLifeUsed.Raise(2);
  Run(0.3);
  EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(Lives, MoveTheScoreAndTheExtraLifeAside) {
  LifeSystemManager& manager = AddObject("Lives").Add<LifeSystemManager>();
  for (const bool hasLives : {true, false}) {
    const ConfigOverride lives(KWZLifeSystemConfig{.EnabledForNormal = hasLives});
    // The reset follows the override so that the manager takes up the new setting before the view
    // is activated.
    manager.ResetForNewLevel();
    Rect& score = AddObject("Score").Add<Rect>();
    GameObject& object = AddObject("View");
    object.SetActive(false);
    LifeSystemView& hearts = object.Add<LifeSystemView>();
    hearts.groupUI = object.AddChild("Hearts");
    hearts.extraLife = AddObject("Extra life").Add<Rect>();
    hearts.extraLifePositionOffset = 200;
    hearts.scoreGroup = score;
    hearts.bestScore = AddObject("Best").Add<Rect>();
    hearts.scoreGroupPositionOffset = 30;
    object.SetActive(true);
    // The offset of 30 moves the scores down, hence the minus, while the extra life goes 200 to
    // the right. Without lives they keep their places.
    EXPECT_EQ(score.Position().y, hasLives ? -30 : 0);
    EXPECT_EQ(hearts.bestScore->Place().LocalPosition().y, hasLives ? -30 : 0);
    EXPECT_EQ(hearts.extraLife->Position().x, hasLives ? 200 : 0);
  }
}

TEST_F(Lives, WorkWhenSomeHeartsAreMissing) {
  // Lives are switched on by config here, so the view is not enabled by hand as in the tests
  // above.
  const ConfigOverride on(KWZLifeSystemConfig{.EnabledForNormal = true});
  LifeSystemManager& manager = AddObject("Lives").Add<LifeSystemManager>();
  GameObject& object = AddObject("View");
  object.SetActive(false);
  LifeSystemView& view = object.Add<LifeSystemView>();
  // The second of the three hits falls on the empty entry; it must neither crash nor keep the
  // first heart from being hidden.
  view.hearts = {object.AddChild("First").Place(), nullptr, object.AddChild("Third").Place()};
  object.SetActive(true);
  for (int hit = 0; hit < 3; ++hit) manager.UseLife(false);
  Run(2.5);
  EXPECT_FALSE(view.hearts[0]->Object().IsActive() || view.hearts[2]->Object().IsActive());
}

TEST_F(LostLife, DoesNotResumeAPausedGame) {
  // The pause begins in the middle of the slow motion. Destroying the view must not set time going
  // again, and the release must lead to the normal scale, not to the slowed one from before the
  // pause.
  GamePause::Hold(GamePause::Reason::Settings);
  Run(0.1);
  view_->Destroy();
  Run(0.1);
  EXPECT_EQ(Clock::FrameTime(), 0);
  GamePause::Release(GamePause::Reason::Settings);
  EXPECT_EQ(Clock::TimeScale(), 1);
}

}  // namespace
}  // namespace game
