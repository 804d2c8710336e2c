#include <gtest/gtest.h>

#include "base/Curve.h"
#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"

using namespace base;
using namespace engine;

namespace {

class Thing : public Referable {
 public:
  Vec3 Position() const { return position; }
  void SetPosition(Vec3 to) { position = to; }
  Tween MoveTo(Vec3 to, float seconds) { return TweenTo(*this, &Thing::Position, &Thing::SetPosition, to, seconds); }
  Tween HeightTo(float to, float seconds) {
    return TweenTo(
        *this, [](Thing& t) { return t.position.y; }, [](Thing& t, float y) { t.position.y = y; }, to, seconds);
  }
  std::string LogName() const override { return "Tower/Thing"; }

  Vec3 position;
};

class Tweening : public testing::Test {
 protected:
  ~Tweening() override {
    Clock::SetTimeScale(1);
    StopTweens(thing);
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      Clock::BeginFrame(1.0 / 60);
      Tweens::Run();
    }
  }
  void Play(float seconds) { Frames(RoundToInt(seconds * 60)); }
  std::function<void()> Note(std::string text) {
    return [this, text] { notes += text; };
  }

  Thing thing;
  std::string notes;
};

TEST_F(Tweening, BeginsAtTheCurrentValueAndEndsExactly) {
  const Playback playback = thing.HeightTo(0.3f, 0.3f).Delay(0.1f).Ease(Ease::Linear).Play(thing);
  Play(0.05f);
  thing.position.y = 0.1f;
  Play(0.2f);
  EXPECT_NEAR(thing.position.y, 0.2f, 1e-5f);
  EXPECT_TRUE(playback.IsPlaying());
  Play(0.15f);
  EXPECT_EQ(thing.position.y, 0.3f);
  EXPECT_FALSE(playback.IsPlaying());
  thing.HeightTo(7, 0).Play(thing);
  EXPECT_EQ(thing.position.y, 7) << "a tween without duration must end at once";
}

TEST_F(Tweening, SequencesRunTheirStepsInOrder) {
  Sequence inner;
  inner.Call(Note("b")).Pause(0.2f).Call(Note("d"));
  Sequence steps;
  steps.Call(Note("a"));
  steps.Then(thing.HeightTo(1, 0.3f)).With(inner).CallAt(0.1f, Note("c"));
  steps.Call([&] { notes += thing.position.y == 1 ? "e" : "?"; });
  steps.Then(thing.HeightTo(5, 0.1f)).Call(Note("f"));
  EXPECT_FLOAT_EQ(steps.Duration(), 0.4f);

  steps.Play(thing);
  Play(0.15f);
  EXPECT_EQ(notes, "abc");
  Play(0.35f);
  EXPECT_EQ(notes, "abcdef");
  EXPECT_EQ(thing.position.y, 5);

  notes.clear();
  const Playback again = steps.Play(thing);
  steps.Call(Note("!"));  // does not affect playing copies
  FinishTweens(thing);
  EXPECT_EQ(notes, "abcdef") << "a long frame must not skip calls";
  EXPECT_FALSE(again.IsPlaying());
}

TEST_F(Tweening, StopKeepsTheCurrentValueAndSkipsRemainingCalls) {
  Playback playback = Sequence().Then(thing.HeightTo(1, 1).Ease(Ease::Linear)).Call(Note("end")).Play(thing);
  Play(0.5f);
  playback.Stop();
  Play(1);
  EXPECT_NEAR(thing.position.y, 0.5f, 1e-4f);
  EXPECT_EQ(notes, "");
}

TEST_F(Tweening, EndsWhenOwnerTargetOrLinkIsDestroyed) {
  for (int gone = 0; gone < 3; ++gone) {
    auto owner = std::make_unique<Thing>(), target = std::make_unique<Thing>(), link = std::make_unique<Thing>();
    const Playback playback = target->HeightTo(1, 1).Repeat(Tween::Forever).EndWith(*link).Play(*owner);
    Play(0.1f);
    EXPECT_TRUE(playback.IsPlaying());
    (gone == 0 ? owner : gone == 1 ? target : link).reset();
    if (gone == 0) EXPECT_FALSE(playback.IsPlaying()) << "the playback must end at once when its owner is destroyed";
    Frames(1);
    EXPECT_FALSE(playback.IsPlaying()) << gone;
  }
  auto owner = std::make_unique<Thing>();
  Sequence().Call([&] { owner.reset(); }).Call(Note("late")).Play(*owner);
  Play(0.1f);
  EXPECT_EQ(notes, "");
}

TEST_F(Tweening, StopBelowEndsAllThatConcernsAnObjectOrItsParts) {
  GameObject& ring = Scenes::Active().AddObject("Ring");
  GameObject& piece = ring.AddChild("Segment").AddChild("Piece");
  GameObject& other = Scenes::Active().AddObject("Other ring");
  Sequence moveAndCall;
  moveAndCall.Then(piece.Place().MoveTo({0, 1, 0}, 0.1f)).Call(Note("target "));
  moveAndCall.Play(other);
  CallAfter(ring, Seconds(0.1), Note("itself "));
  CallAfter(piece.Place(), Seconds(0.1), Note("component below "));
  CallAfter(other.Place(), Seconds(0.1), Note("other"));
  const Ref<GameObject> tops[] = {ring};
  Tweens::StopBelow(tops);
  Play(0.3f);
  EXPECT_EQ(notes, "other");
  ring.Destroy();
  other.Destroy();
}

TEST_F(Tweening, CallsMayStartStopAndFinishTweens) {
  Playback itself, other = thing.HeightTo(1, 1).Play(thing);
  itself = Sequence()
               .Call([&] {
                 other.Stop();
                 for (int i = 0; i < 100; ++i) CallAfter(thing, Seconds(0), Note("n"));
               })
               .Pause(1)
               .Call([&] { itself.Finish(); })
               .Pause(1)
               .Call(Note("x"))
               .Call([&] { itself.Stop(); })
               .Call(Note("never"))
               .Play(thing);
  Frames(1);
  EXPECT_FALSE(other.IsPlaying());
  EXPECT_EQ(notes, "") << "a tween that a callback starts must begin in the next frame";
  Frames(1);
  EXPECT_EQ(notes, std::string(100, 'n'));
  Play(1);
  EXPECT_EQ(notes, std::string(100, 'n') + "x");
  EXPECT_FALSE(itself.IsPlaying());
}

TEST_F(Tweening, AnErrorIsLoggedWithItsOwnerAndOtherTweensContinue) {
  const LogCapture log;
  const auto fail = [](double) { throw std::runtime_error("no coins"); };
  Sequence().Call([&] { fail(0); }).Then(Change(0, 1, 0.1f, fail)).Call(Note("on")).Play(thing);
  thing.HeightTo(1, 0.1f).Play(thing);
  Play(0.2f);
  EXPECT_EQ(log.text, "Error: Tower/Thing: no coins\nError: Tower/Thing: no coins\n");
  EXPECT_EQ(notes, "on");
  EXPECT_EQ(thing.position.y, 1);
}

TEST_F(Tweening, RealTimeTweensContinueWhileTheGameIsPaused) {
  Clock::SetTimeScale(0);
  thing.HeightTo(1, 0.1f).InRealTime().Play(thing);
  CallAfter(thing, RealSeconds(0.1), Note("real"));
  CallAfter(thing, Seconds(0.1), Note("game"));
  Play(0.2f);
  EXPECT_EQ(thing.position.y, 1);
  EXPECT_EQ(notes, "real");
  Clock::SetTimeScale(1);
  Play(0.1f);
  EXPECT_EQ(notes, "realgame");
}

TEST_F(Tweening, RepeatsAndRunsBackAndForth) {
  const Tween up = thing.HeightTo(1, 0.2f).Ease(Ease::Linear);
  const struct {
    Tween tween;
    float at03, atEnd;
  } cases[] = {{up.Repeat(2), 0.5f, 1},
               {up.BackAndForth(2), 0.5f, 0},
               {up.BackAndForth(3), 0.5f, 1},
               {up.Relative().Repeat(3), 1.5f, 3},
               {up.Backwards(), 0, 0},
               {Sequence().Then(up).Repeat(2), 0.5f, 1},
               {Sequence().Then(up).With(thing.HeightTo(2, 0).Delay(0.2f)).Repeat(2), 0.5f, 2},
               {Sequence().Then(up).Then(thing.HeightTo(3, 0.2f).Ease(Ease::Linear)).BackAndForth(2), 2, 0},
               {Sequence().Then(up.Relative()).Repeat(2), 1.5f, 2}};
  for (const auto& row : cases) {
    thing.position.y = 0;
    const Playback playback = row.tween.Play(thing);
    Play(0.3f);
    EXPECT_NEAR(thing.position.y, row.at03, 1e-4f) << &row - cases;
    Play(0.6f);
    EXPECT_NEAR(thing.position.y, row.atEnd, 1e-5f) << &row - cases;
    EXPECT_FALSE(playback.IsPlaying()) << &row - cases;
  }
  Sequence().Pause(0.1f).Call(Note("x")).Repeat(3).Play(thing);
  Sequence().Call(Note("o")).Repeat(Tween::Forever).Play(thing);
  Frames(12);
  EXPECT_EQ(std::ranges::count(notes, 'x'), 2);
  EXPECT_EQ(std::ranges::count(notes, 'o'), 12) << "a sequence without duration must repeat once in each frame";
}

TEST_F(Tweening, RelativeChangesAddUp) {
  thing.MoveTo({0, 4, 0}, 0.5f).Relative().Play(thing);
  thing.MoveTo({2, 1, 0}, 0.2f).Relative().Play(thing);
  thing.MoveTo({0, 9, 9}, 0.4f).Relative().Shake().Play(thing);
  Play(0.1f);
  EXPECT_GT(std::abs(thing.position.z), 0.1f);
  Play(0.5f);
  EXPECT_LT((thing.position - Vec3{2, 5, 0}).Length(), 1e-4f);
}

TEST_F(Tweening, PunchesSwingAndComeToRest) {
  thing.position.y = 1;
  float low = 1, high = 1;
  const Playback playback = thing.HeightTo(2, 0.5f).Punch(10, 0.5f).Play(thing);
  while (playback.IsPlaying()) {
    Frames(1);
    low = std::min(low, thing.position.y);
    high = std::max(high, thing.position.y);
  }
  EXPECT_NEAR(high, 2, 0.2f);
  EXPECT_NEAR(low, 0.6f, 0.1f);
  EXPECT_EQ(thing.position.y, 1);
}

TEST_F(Tweening, APunchTakesItsEaseForEachSwing) {
  Thing plain, springy;
  plain.HeightTo(1, 0.5f).Punch().Play(plain);
  springy.HeightTo(1, 0.5f).Punch().Ease(Ease::OutBack).Play(springy);
  float high = 0, higher = 0;
  for (int i = 0; i < 30; ++i) {
    Frames(1);
    high = std::max(high, plain.position.y);
    higher = std::max(higher, springy.position.y);
  }
  EXPECT_LE(high, 1);
  EXPECT_GT(higher, 1);
  EXPECT_EQ(springy.position.y, 0);
}

TEST_F(Tweening, AcceptsACurveAsEase) {
  thing.HeightTo(10, 1).Ease(Curve::Linear(0, 0, 4, 1)).Play(thing);
  Play(0.5f);
  EXPECT_NEAR(thing.position.y, 5, 1e-3f);
}

TEST_F(Tweening, RotationsTurnTheShortWay) {
  struct Wheel : Referable {
    Rotation angle = Rotation::Yaw(350);
  } wheel;
  const auto get = [](Wheel& w) { return w.angle; };
  const auto set = [](Wheel& w, const Rotation& angle) { w.angle = angle; };
  TweenTo(wheel, get, set, Rotation::Yaw(30), 1).Ease(Ease::Linear).Play(wheel);
  Play(0.5f);
  EXPECT_NEAR(wheel.angle.ToEuler().y, 10, 1e-2f);
}

TEST_F(Tweening, MaterialsBlendTheirProperties) {
  Material& paint = Material::Named("trunk").Copy("Paint");
  paint.SetColor("_MidColor", {1, 0, 0, 1});
  paint.ColorTo("_MidColor", {0, 0, 1, 0.5f}, 1).Ease(Ease::Linear).Play(thing);
  Play(0.5f);
  const Color half = paint.Color("_MidColor");
  EXPECT_NEAR(half.r, 0.5f, 1e-3f);
  EXPECT_NEAR(half.b, 0.5f, 1e-3f);
  EXPECT_NEAR(half.a, 0.75f, 1e-3f);
  FinishTweens(paint);
  EXPECT_EQ(paint.Color("_MidColor"), (Color{0, 0, 1, 0.5f}));
  paint.Destroy();
}

TEST_F(Tweening, RepeatedTweensReuseTheirMemory) {
  const auto play = [&] {
    for (int i = 0; i < 20; ++i) {
      thing.HeightTo(1, 0.1f).Ease(Ease::OutBack).Play(thing);
      CallAfter(thing, Seconds(0.05), [this] { notes.clear(); });
      Sequence().Then(thing.MoveTo({1, 2, 3}, 0.1f)).With(thing.HeightTo(1, 0.2f)).Call([] {}).Play(thing);
      Frames(1);
    }
  };
  play();
  const int before = base::detail::FramesAllocated();
  play();
  EXPECT_EQ(base::detail::FramesAllocated(), before);
}

TEST(Eases, HaveExactEndsAndTheKnownValues) {
  for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); ++i) {
    const Ease ease = static_cast<Ease>(i);
    EXPECT_EQ(Evaluate(ease, 0), 0) << NameOf(ease);
    EXPECT_EQ(Evaluate(ease, 1), 1) << NameOf(ease);
    EXPECT_NEAR(Evaluate(ease, 0.001f), 0, 0.05f) << NameOf(ease);
    EXPECT_NEAR(Evaluate(ease, 0.999f), 1, 0.05f) << NameOf(ease);
    if (NameOf(ease).starts_with("InOut")) EXPECT_NEAR(Evaluate(ease, 0.5f), 0.5f, 1e-5f) << NameOf(ease);
  }
  const struct {
    Ease ease;
    float t, value;
  } known[] = {
      {Ease::OutQuad, 0.5f, 0.75f},      {Ease::InSine, 0.5f, 0.292893f},    {Ease::OutBack, 0.5f, 1.0876975f},
      {Ease::InBack, 0.5f, -0.0876975f}, {Ease::OutBounce, 0.5f, 0.765625f}, {Ease::OutExpo, 0.5f, 0.96875f},
      {Ease::InCirc, 0.6f, 0.2f},        {Ease::InOutCubic, 0.25f, 0.0625f}, {Ease::OutElastic, 0.5f, 1.015625f}};
  for (const auto& row : known) EXPECT_NEAR(Evaluate(row.ease, row.t), row.value, 1e-5f) << NameOf(row.ease);
}

}  // namespace
