#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"

using namespace base;
using namespace engine;

namespace {

struct Lid : Component {
  float angle = 5;
  int opened = 0;
  Tween AngleTo(float to, float seconds) {
    const auto get = [](Lid& lid) { return lid.angle; };
    return TweenTo(*this, get, [](Lid& lid, float angle) { lid.angle = angle; }, to, seconds);
  }
};

class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() {
    AnimatorStates chest;
    chest.Add("Closed", [](Animator& a) { return Sequence().Then(a.Get<Lid>()->AngleTo(0, 0)); });
    chest.Add("Opening", [](Animator& a) {
      return Sequence()
          .Then(a.Get<Lid>()->AngleTo(100, 0.5f).Ease(Ease::Linear))
          .Call([&a] { ++a.Get<Lid>()->opened; })
          .Call([&a] { a.Play("Opened"); });
    });
    chest.Add("Opened", [](Animator& a) { return a.Get<Lid>()->AngleTo(90, 0.1f).BackAndForth(Tween::Forever); });
    chest.OnTrigger("Open", "Opening");
    animator.SetStates(chest);
    Play(0.1f);
  }
  ~AnimatorTest() override { Loop::Quit(); }
  static void Play(float seconds) {
    for (int i = 0; i < RoundToInt(seconds * 60); ++i) Loop::RunFrame(1.0 / 60);
  }

  GameObject& object = Scenes::Active().AddObject("Chest");
  Lid& lid = object.Add<Lid>();
  Animator& animator = object.Add<Animator>();
};

TEST_F(AnimatorTest, PlaysStatesAndTheirCalls) {
  EXPECT_EQ(lid.angle, 0);
  EXPECT_EQ(animator.CurrentState(), "Closed");
  EXPECT_FALSE(animator.IsPlaying());
  animator.Trigger("Open");
  Play(0.25f);
  EXPECT_NEAR(lid.angle, 50, 0.1f);
  Play(0.5f);
  EXPECT_EQ(lid.opened, 1);
  EXPECT_EQ(animator.CurrentState(), "Opened");
  EXPECT_TRUE(animator.IsPlaying());
  animator.Rebind();
  EXPECT_EQ(lid.angle, 0) << "Rebind must reset the object at once";

  const LogCapture log;
  animator.Play("Flying");
  animator.Trigger("Fly");
  EXPECT_TRUE(log.Has("Chest (Animator) has no state 'Flying'")) << log.text;
  EXPECT_TRUE(log.Has("has no trigger 'Fly'"));
  EXPECT_EQ(animator.CurrentState(), "Closed");
}

TEST_F(AnimatorTest, KeepsItsStateWhenDisabledAndRestartsWhenReactivated) {
  animator.Play("Opening");
  Play(0.25f);
  animator.SetEnabled(false);
  Play(1);
  EXPECT_NEAR(lid.angle, 50, 0.1f);
  animator.SetEnabled(true);
  Play(0.1f);
  EXPECT_NEAR(lid.angle, 70, 0.1f);
  object.SetActive(false);
  object.SetActive(true);
  Play(0.1f);
  EXPECT_EQ(lid.angle, 0);

  object.SetActive(false);
  animator.Play("Opening");
  EXPECT_TRUE(animator.IsPlaying());
  object.SetActive(true);
  Play(0.25f);
  EXPECT_NEAR(lid.angle, 50, 0.1f);

  animator.SetEnabled(false);
  animator.Rebind();
  animator.Trigger("Open");
  animator.ResetTrigger("Open");
  animator.SetEnabled(true);
  Play(0.1f);
  EXPECT_EQ(lid.angle, 0);
}

TEST_F(AnimatorTest, StopsWithTheTweensOfItsObject) {
  animator.Play("Opened");
  Play(0.1f);
  StopTweens(object);
  EXPECT_FALSE(animator.IsPlaying());
  animator.Play("Opening");
  object.Destroy();
  Play(1);
}

}  // namespace
