// Objects, components and their callbacks.
#include "Witness.h"
#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"

using namespace base;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
class ObjectTest : public WorldTest {
 protected:
  static void SetUpTestSuite() {
    Templates().Add("Parent", [](GameObject& parent) {
      parent.Add<Witness>();
      parent.AddChild("Child").Add<Witness>();
    });
    Templates().Add("Sleeping parent", [](GameObject& parent) {
      parent.SetName("Parent");
      parent.SetActive(false);
      parent.Add<Witness>();
      parent.AddChild("Child").Add<Witness>();
    });
  }
  // Adds a parent with a child, both with a Witness.
  static GameObject& AddFamily() { return Template::Named("Parent").Copy(nullptr); }
};

TEST_F(ObjectTest, CallbacksComeInOrder) {
  GameObject& parent = AddFamily();
  EXPECT_THAT(TakeCalls(), ElementsAre("Parent created", "Child created", "Parent enabled", "Child enabled"));
  Loop::RunFrame(Clock::StepStart() + 0.03 - Clock::GameTime());  // long enough for one step
  EXPECT_THAT(TakeCalls(), ElementsAre("Parent start", "Child start", "Parent step", "Child step", "Parent frame",
                                       "Child frame", "Parent late", "Child late"));
  parent.Destroy();
  EXPECT_THAT(TakeCalls(), ElementsAre("Child disabled", "Parent disabled", "Child destroyed", "Parent destroyed"));
  Loop::RunFrame(0.025);
  EXPECT_THAT(TakeCalls(), IsEmpty());
}

TEST_F(ObjectTest, ActivationRunsCallbacksInsideTheCall) {
  GameObject& parent = Template::Named("Sleeping parent").Copy(nullptr);
  GameObject& child = parent.Place().Children()[0]->Object();
  RunFrames();
  EXPECT_THAT(TakeCalls(), IsEmpty());
  EXPECT_FALSE(First<Witness>());
  EXPECT_TRUE(child.IsActive());
  EXPECT_FALSE(child.IsActiveInScene());

  child.Get<Witness>()->SetEnabled(false);
  parent.SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("Parent created", "Child created", "Parent enabled"));
  child.Get<Witness>()->SetEnabled(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("Child enabled"));
  parent.SetActive(false);
  EXPECT_THAT(TakeCalls(), ElementsAre("Child disabled", "Parent disabled"));
  parent.SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("Parent enabled", "Child enabled"));
}

TEST_F(ObjectTest, AParentDisabledInItsFirstCallbackKeepsItsChildrenInactive) {
  Witness::then = [](Witness& witness, const std::string& call) {
    if (call == "Parent created") witness.Object().SetActive(false);
  };
  GameObject& parent = AddFamily();
  EXPECT_THAT(TakeCalls(), ElementsAre("Parent created"));
  parent.SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("Child created", "Parent enabled", "Child enabled"));
}

TEST_F(ObjectTest, DestroyedObjectsAreNullAtOnce) {
  GameObject& parent = AddFamily();
  const Ref<GameObject> object = parent;
  const Ref<Witness> own = parent.Get<Witness>();
  const Ref<Witness> below = parent.Place().Children()[0]->Get<Witness>();
  Transform& place = parent.Place();
  below->Destroy();
  EXPECT_FALSE(below);
  EXPECT_EQ(All<Witness>().size(), 1u);
  place.Destroy();  // destroying the Transform destroys the object
  place.Destroy();
  EXPECT_FALSE(object);
  EXPECT_FALSE(own);
  EXPECT_FALSE(Ref<Transform>(place));
  EXPECT_FALSE(First<Witness>());
}

TEST_F(ObjectTest, DestroyAfterCountsGameTime) {
  const Ref<GameObject> object = AddObject("Spark");
  object->DestroyAfter(0.035f);
  RunFrames(3);
  EXPECT_TRUE(object);
  RunFrames();
  EXPECT_FALSE(object);
}

// Whatever a callback does to its object, parent or siblings, the others get theirs, and no destroyed object is used.
TEST_F(ObjectTest, CallbacksMayChangeOrDestroyAnyObject) {
  const std::vector<std::pair<std::string, std::function<void(Witness&)>>> deeds = {
      {"destroys itself", [](Witness& witness) { witness.Destroy(); }},
      {"destroys its object", [](Witness& witness) { witness.Object().Destroy(); }},
      {"destroys its parent",
       [](Witness& witness) {
         if (const Ref<Transform> parent = witness.Place().Parent()) parent->Object().Destroy();
       }},
      {"destroys its children",
       [](Witness& witness) {
         for (Transform* child : std::vector(witness.Place().Children())) child->Object().Destroy();
       }},
      {"switches itself", [](Witness& witness) { witness.SetEnabled(!witness.IsEnabled()); }},
      {"switches its object off and on",
       [](Witness& witness) {
         witness.Object().SetActive(false);
         witness.Object().SetActive(true);
       }},
      {"leaves its parent", [](Witness& witness) { witness.Place().SetParent(nullptr, Transform::Keep::World); }},
      {"adds a child and a component",
       [](Witness& witness) {
         witness.Object().AddChild("New").Add<Component>();
         witness.Object().Add<Component>();
       }},
  };
  const LogCapture log;
  for (const auto& [what, deed] : deeds) {
    for (const std::string when : {"created", "enabled", "start", "step", "frame", "late", "disabled", "destroyed"}) {
      for (const std::string who : {"Parent ", "Child "}) {
        SCOPED_TRACE(who + what + " when " + when);
        Witness::then = [&](Witness& witness, const std::string& call) {
          if (call != who + when || std::ranges::count(Witness::calls, call) > 1) return;
          deed(witness);
        };
        const Ref<GameObject> parent = AddFamily();
        AddObject("Last").Add<Witness>();
        Loop::RunFrame(0.02);
        Loop::RunFrame(0.02);
        EXPECT_THAT(Witness::calls, testing::Contains("Last late").Times(2));
        for (const Ref<Witness>& witness : All<Witness>()) {
          if (witness && witness->Object().Name() == "Child") witness->Destroy();
        }
        if (parent) parent->Destroy();
        EXPECT_FALSE(parent);
        Loop::Quit();
        const auto calls = TakeCalls();
        for (const std::string name : {"Parent", "Child"}) {
          EXPECT_LE(std::ranges::count(calls, name + " start"), 1);
          EXPECT_EQ(std::ranges::count(calls, name + " created"), std::ranges::count(calls, name + " destroyed"));
          EXPECT_EQ(std::ranges::count(calls, name + " enabled"), std::ranges::count(calls, name + " disabled"));
        }
      }
    }
  }
}

TEST_F(ObjectTest, AThrowingCallbackIsLoggedAndStopsNothingElse) {
  Witness::then = [](Witness&, const std::string& call) {
    if (call.starts_with("Parent")) throw std::runtime_error("broken in " + call);
  };
  const LogCapture log;
  GameObject& parent = AddFamily();
  parent.Place().Children()[0]->Object().AddChild("Deep").Add<Witness>();
  RunFrames(2);
  EXPECT_THAT(Witness::calls, testing::Contains("Child frame").Times(2));
  EXPECT_TRUE(log.Has("Error: Parent (Witness): broken in Parent created\n"));
  EXPECT_TRUE(log.Has("Error: Parent (Witness): broken in Parent frame\n"));
  EXPECT_EQ(First<Witness>()->LogName(), "Parent (Witness)");
  EXPECT_EQ(All<Witness>()[2]->LogName(), "Parent/Child/Deep (Witness)");
}

TEST_F(ObjectTest, AnErrorRepeatedInEachFrameIsLoggedOnce) {
  bool isBroken = true;
  Witness::then = [&isBroken](Witness&, const std::string& call) {
    if (isBroken && call == "Ball frame") throw std::runtime_error("no ground");
  };
  const LogCapture log;
  const std::string line = "Error: Ball (Witness): no ground\n";
  AddObject("Ball").Add<Witness>();
  RunFrames(200);
  EXPECT_EQ(log.text, line);
  isBroken = false;
  RunFrames(200);
  isBroken = true;
  RunFrames(2);
  EXPECT_EQ(log.text, line + line);
}

template <int order>
class Late : public Component {
  int LateOrder() const override { return order; }
  void OnLateFrame() override { Witness::calls.push_back(std::to_string(order)); }
};

TEST_F(ObjectTest, LateCallbacksFollowTheirOrder) {
  GameObject& object = AddObject("Camera");
  object.Add<Late<2>>();
  object.Add<Late<-1>>();
  object.Add<Late<1>>();
  RunFrames();
  EXPECT_THAT(TakeCalls(), ElementsAre("-1", "1", "2"));
  AddObject("Ball").Add<Late<0>>();
  RunFrames();
  EXPECT_THAT(TakeCalls(), ElementsAre("-1", "0", "1", "2"));
}

// An engine's component must stay on its list, whatever callbacks the game overrides.
class Lamp : public Component {
 public:
  inline static int lit = 0;

 private:
  void WokeUp() override { ++lit; }
  void FellAsleep() override { --lit; }
};
class GameLamp : public Lamp {
  void OnCreated() override { EXPECT_EQ(lit, 2); }
  void OnEnabled() override {}
  void OnDisabled() override { EXPECT_EQ(lit, 0); }
};

TEST_F(ObjectTest, EngineListsContainOnlyActiveComponents) {
  GameObject& street = AddObject("Street");
  street.SetActive(false);
  street.Add<GameLamp>();
  street.AddChild("Corner").Add<GameLamp>();
  street.SetActive(true);
  EXPECT_EQ(Lamp::lit, 2);
  street.Destroy();
  EXPECT_EQ(Lamp::lit, 0);
}

struct Target {
  virtual ~Target() = default;
  int hits = 3;
};
class Coin : public Component {};
class RedCoin : public Coin, public Target {};
class Chest : public Component, public Target {};

TEST_F(ObjectTest, ComponentsAreFoundByClassAndInterface) {
  EXPECT_FALSE(First<Target>());
  EXPECT_FALSE(First<Coin>());
  GameObject& shelf = AddObject("Shelf");
  GameObject& box = shelf.AddChild("Box");
  const Ref<Chest> chest = box.Add<Chest>();
  const Ref<RedCoin> coin = shelf.Add<RedCoin>();

  EXPECT_EQ(First<Target>()->hits, 3);
  EXPECT_EQ(First<Target>(), chest);
  EXPECT_EQ(First<Coin>(), coin);
  EXPECT_THAT(All<Target>(), ElementsAre(Ref<Target>(chest), Ref<Target>(coin)));
  chest->SetEnabled(false);
  EXPECT_THAT(All<Target>(), ElementsAre(Ref<Target>(coin)));

  EXPECT_EQ(shelf.FindBelow<Target>(), coin);
  EXPECT_THAT(shelf.FindAllBelow<Target>(), ElementsAre(Ref<Target>(coin), Ref<Target>(chest)));
  EXPECT_EQ(chest->FindAbove<Coin>(), coin);
  EXPECT_EQ(chest->FindAbove<Target>(), chest);
  EXPECT_FALSE(chest->Get<Coin>());
  EXPECT_FALSE(chest->FindAbove<Witness>());
}

Routine CountFrames(int& count, std::shared_ptr<int> held) {
  while (held) {
    ++count;
    co_await NextFrame();
  }
}

TEST_F(ObjectTest, RoutinesEndWhenTheirObjectBecomesInactive) {
  GameObject& object = AddObject("Clock");
  Component& clock = object.Add<Component>();
  const auto held = std::make_shared<int>();
  int count = 0;
  clock.StartRoutine(CountFrames(count, held));
  EXPECT_EQ(count, 1);
  clock.SetEnabled(false);
  RunFrames();
  EXPECT_EQ(count, 2) << "a disabled component keeps its routines";
  object.SetActive(false);
  EXPECT_EQ(held.use_count(), 1) << "an inactive object must free the values of its routines at once";

  const LogCapture log;
  EXPECT_FALSE(clock.StartRoutine(CountFrames(count, held)).IsRunning());
  EXPECT_EQ(count, 2);
  EXPECT_TRUE(log.Has("Clock (Component)"));
  object.SetActive(true);
  clock.StartRoutine(CountFrames(count, held));
  object.Destroy();
  RunFrames();
  EXPECT_EQ(count, 3);
  EXPECT_EQ(held.use_count(), 1);
}

Routine SayWhenOver(Wait wait, std::string what) {
  co_await wait;
  Witness::calls.push_back(what);
}

TEST_F(ObjectTest, OnlyRealTimeWaitsEndWhileTheGameIsPaused) {
  Witness& ball = AddObject("Ball").Add<Witness>();
  RunFrames(3);
  TakeCalls();
  ball.StartRoutine(SayWhenOver(Seconds(0.01), "game time"));
  ball.StartRoutine(SayWhenOver(PhysicsStep(), "step"));
  ball.StartRoutine(SayWhenOver(RealSeconds(0.03), "real time"));
  const double gameTime = Clock::GameTime(), realTime = Clock::RealTime();
  Clock::SetTimeScale(0);
  RunFrames(4);
  EXPECT_THAT(TakeCalls(),
              testing::UnorderedElementsAre("Ball frame", "Ball late", "Ball frame", "Ball late", "Ball frame",
                                            "Ball late", "Ball frame", "Ball late", "real time"));
  EXPECT_EQ(Clock::FrameTime(), 0);
  EXPECT_EQ(Clock::GameTime(), gameTime);
  EXPECT_NEAR(Clock::RealTime() - realTime, 0.04, 1e-6);

  Clock::SetTimeScale(1);
  RunFrames(3);
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"game time", "step", "Ball step"}));
}

TEST_F(ObjectTest, APrototypeIsCreatedOnceAndNeverActive) {
  const GameObject& parent = AddFamily();
  const Template made = parent.MadeFrom();
  EXPECT_EQ(made.Name(), "Parent");
  TakeCalls();

  const GameObject& prototype = made.Prototype();
  EXPECT_EQ(&prototype, &made.Prototype());
  EXPECT_TRUE(prototype.FindBelow<Witness>());
  EXPECT_EQ(All<Witness>().size(), 2u);
  prototype.Place().Object().SetActive(true);
  RunFrames();
  Loop::Quit();
  EXPECT_THAT(Witness::calls, testing::Each(testing::Not(testing::HasSubstr("created"))));

  const LogCapture log;
  EXPECT_FALSE(Template::Named("Nobody"));
  EXPECT_TRUE(log.Has("Nobody"));
}

struct Reward {
  Template look;
  static const Record& Fields();
};
RECORD_FIELDS(Reward, look)

TEST_F(ObjectTest, RecordsStoreTemplatesByName) {
  const Reward reward{.look = Template::Named("Parent")};
  EXPECT_EQ(ToJson(reward), R"({"look":"Parent"})");
  Reward read;
  EXPECT_TRUE(FromJson(ToJson(reward), read));
  EXPECT_EQ(read.look, reward.look);
  EXPECT_TRUE(FromJson(R"({"look":""})", read));
  EXPECT_FALSE(read.look);
}

class Listener : public Component {
  void OnPause(bool paused) override { Witness::calls.push_back(paused ? "pause" : "go on"); }
  void OnFocus(bool focused) override { Witness::calls.push_back(focused ? "focus" : "no focus"); }
  void OnQuit() override { Witness::calls.push_back("quit"); }
  void OnDestroyed() override { Witness::calls.push_back("destroyed"); }
};

TEST_F(ObjectTest, ComponentsHearOfPauseFocusAndQuit) {
  AddObject("Sleeper").Add<Listener>().SetEnabled(false);
  AddObject("Saver").Add<Listener>();
  World::Pause(true);
  World::Pause(false);
  World::Focus(false);
  Loop::Quit();
  EXPECT_THAT(TakeCalls(), ElementsAre("pause", "go on", "no focus", "quit", "destroyed", "destroyed"));
}

}  // namespace
