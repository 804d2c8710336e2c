// Tween animations, and waiting for objects of other scenes.
#include "KitTest.h"
#include "engine/platform/Clock.h"
#include "game/common/helpers/Rotate.h"
#include "game/common/helpers/SceneObjectUtilities.h"
#include "game/common/helpers/TweenAnimation.h"

namespace game {
namespace {

class Animations : public KitTest {};

TEST_F(Animations, ObjectsAreHiddenAfterTheirAnimation) {
  GameObject& object = AddObject("Panel");
  TweenAnimation& slide = object.Add<TweenAnimation>();
  float shown = -1;
  slide.show = [&](float progress) { shown = progress; };
  slide.duration = 0.4f;
  const TweenAnimations all{nullptr, slide};
  SetActiveAnimated(all, true);
  Run(0.5);
  EXPECT_EQ(shown, 1);

  Clock::SetTimeScale(0);
  SetActiveAnimated(all, false);
  Run(0.3);
  SetActiveAnimated(all, false);
  Run(0.3);
  EXPECT_TRUE(object.IsActive()) << "the second call must replace the first";
  Run(0.15);
  EXPECT_FALSE(object.IsActive());
  SetActiveAnimated(all, true);
  SetActiveAnimated(all, false);
  SetActiveAnimated(all, true);
  Run(1);
  EXPECT_TRUE(object.IsActive()) << "the object was shown again, so it must stay active";
  Clock::SetTimeScale(1);

  slide.loops = -1;
  SetActiveAnimated(all, false, true);
  Run(0.02);
  EXPECT_FALSE(object.IsActive()) << "an endless animation must not delay the change";
}

TEST_F(Animations, PlayBackwardsCompleteAndRestart) {
  GameObject& object = AddObject("Panel");
  TweenAnimation& slide = object.Add<TweenAnimation>();
  float shown = -1;
  slide.show = [&](float progress) { shown = progress; };
  slide.loops = 2;
  slide.ease = Ease::Linear;
  DOPlay({slide});
  Run(1.25);
  EXPECT_NEAR(shown, 0.25, 0.02);
  slide.DOPlayBackwards();
  Run(0.5);
  EXPECT_NEAR(shown, 0.75, 0.02) << "playing backwards must continue into the previous cycle";
  DOComplete({slide});
  EXPECT_EQ(shown, 1);
  DORestart({slide});
  EXPECT_EQ(shown, 0);
}

TEST_F(Animations, WaitForInstanceEndsWhenTheObjectExistsOrTimesOut) {
  const LogCapture log;
  Ref<GameObject> late;
  int ended = 0;
  const auto wait = [](std::function<Ref<GameObject>()> getter, std::optional<float> timeout, int& count) -> Routine {
    co_await SceneObjectUtilities::WaitForInstance(std::move(getter), 0.1f, timeout);
    ++count;
  };
  Rotate& host = AddObject("Host").Add<Rotate>();
  host.StartRoutine(wait([&] { return late; }, {}, ended));
  host.StartRoutine(wait([] { return nullptr; }, 0.3f, ended));
  Run(0.25);
  EXPECT_EQ(ended, 0);
  late = host.Object();
  Run(0.3);
  EXPECT_EQ(ended, 2);
  EXPECT_TRUE(log.Has("Waiting for object instance timed out!"));

  host.StartRoutine(wait([] { return nullptr; }, 20.0f, ended));
  Run(0.05);
  Clock::StandStill(30);
  Run(0.05);
  EXPECT_EQ(ended, 3) << "the time-out must also count while the screen rests";
}

}  // namespace
}  // namespace game
