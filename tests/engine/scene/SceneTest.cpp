// Scenes are loaded, stay side by side, and are unloaded.
#include "Witness.h"
#include "base/Log.h"
#include "engine/scene/Template.h"

using namespace base;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

Routine BuildPair(Scene& scene) {
  scene.AddObject(scene.Name() + "1").Add<Witness>();
  co_await NextFrame();
  scene.AddObject(scene.Name() + "2").Add<Witness>();
}
Routine BuildSlowly(Scene& scene) {
  for (int i = 0; i < 50; ++i) {
    scene.AddObject("Piece").Add<Component>();
    co_await Breathe();
  }
}
Routine BuildBroken(Scene& scene) {
  scene.AddObject("Half").Add<Witness>();
  co_await NextFrame();
  throw std::runtime_error("no level");
}

class SceneTest : public WorldTest {
 protected:
  static void SetUpTestSuite() {
    Scenes scenes;
    for (const char* name : {"A", "B", "C"}) scenes.Add(name, BuildPair);
    scenes.Add("Slow", BuildSlowly);
    scenes.Add("Broken", BuildBroken);
  }
  static std::string LoadedNames() {
    std::string names;
    for (const Scene* scene : Scenes::Loaded()) names += scene->Name();
    return names;
  }
};

TEST_F(SceneTest, ActivatesAllObjectsTogetherOnceLoaded) {
  Witness::then = [](Witness&, const std::string& call) {
    if (call.ends_with("created"))
      EXPECT_EQ(All<Witness>().size(), 2u) << "All must find both components before " << call;
  };
  const Subscription subscription =
      Scenes::SceneLoaded.Add([](Scene& scene) { Witness::calls.push_back(scene.Name() + " loaded"); });
  const SceneLoad load = Scenes::Load("A");
  RunFrames();
  EXPECT_THAT(TakeCalls(), IsEmpty());
  EXPECT_FALSE(First<Witness>());
  EXPECT_LT(load.Progress(), 0.9f);
  RunFrames();
  EXPECT_THAT(TakeCalls(), ElementsAre("A1 created", "A2 created", "A1 enabled", "A2 enabled", "A loaded"));
  EXPECT_EQ(load.Progress(), 1);
  EXPECT_EQ(load.Result()->Name(), "A");
  EXPECT_EQ(&Scenes::Active(), load.Result().Get());
  RunFrames();
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"A1 start", "A2 start", "A1 frame", "A2 frame"}));
  Scenes::SceneLoaded.Remove(subscription);
}

TEST_F(SceneTest, LoadReplacesAllScenesExceptKeptObjects) {
  Scenes::Load("A");
  Scenes::LoadBeside("B");
  RunFrames(4);
  EXPECT_EQ(LoadedNames(), "AB");
  GameObject& child = Scenes::Loaded()[0]->TopObjects()[0]->AddChild("Manager");
  child.Add<Witness>();
  child.KeepBetweenScenes();
  const Ref<GameObject> manager = child;
  const Ref<Scene> old = Scenes::Active();
  TakeCalls();

  Scenes::Load("C");
  RunFrames(2);
  EXPECT_EQ(LoadedNames(), "C");
  EXPECT_EQ(Scenes::Active().Name(), "C");
  EXPECT_FALSE(old);
  EXPECT_TRUE(manager);
  EXPECT_EQ(All<Witness>().size(), 3u);
  const auto calls = TakeCalls();
  const auto at = [&](const char* call) { return std::ranges::find(calls, call) - calls.begin(); };
  EXPECT_LT(at("A1 destroyed"), at("C1 created"));
  EXPECT_LT(at("B2 destroyed"), at("C1 created"));
  EXPECT_THAT(calls, testing::Not(testing::Contains("Manager disabled")));
}

TEST_F(SceneTest, CopiesInASceneAreActivatedWithTheScene) {
  Templates().Add("Coin", [](GameObject& coin) { coin.Add<Witness>(); });
  Scenes().Add("Vault", [](Scene& scene) -> Routine {
    scene.AddCopy(Template::Named("Coin"), {.position = {0, 1, 0}});
    co_await NextFrame();
    EXPECT_THAT(Witness::calls, IsEmpty());
  });
  Scenes::Load("Vault");
  RunFrames(2);
  EXPECT_THAT(TakeCalls(), ElementsAre("Coin created", "Coin enabled"));
  EXPECT_EQ(First<Witness>()->Place().Position(), Vec3(0, 1, 0));
}

TEST_F(SceneTest, KeptObjectsAreActivatedWithTheirScene) {
  Scenes().Add("Keeper", [](Scene& scene) -> Routine {
    GameObject& service = scene.AddObject("Service");
    service.Add<Witness>();
    service.KeepBetweenScenes();
    co_await NextFrame();
    scene.AddObject("Other").Add<Witness>();
  });
  Scenes::Load("Keeper");
  RunFrames(2);
  EXPECT_THAT(TakeCalls(), ElementsAre("Service created", "Other created", "Service enabled", "Other enabled"));
  Scenes::Load("A");
  RunFrames(2);
  EXPECT_EQ(First<Witness>()->Object().Name(), "Service");
}

TEST_F(SceneTest, ScenesAreActivatedInLoadOrderOnePerFrame) {
  Scenes::CountWork(true);
  Scenes::LoadBeside("Slow");
  SceneLoad held = Scenes::LoadBeside("A");
  held.Hold();
  Scenes::LoadBeside("B");
  Scenes::LoadBeside("C");
  RunFrames(2);
  EXPECT_EQ(LoadedNames(), "") << "the slow scene must wake first, since it was loaded first";
  RunFrames(1);
  EXPECT_EQ(LoadedNames(), "Slow");
  RunFrames(1);
  EXPECT_EQ(LoadedNames(), "SlowB") << "a scene that is held must not delay later scenes";
  EXPECT_EQ(held.Progress(), 0.9f);
  held.Release();
  RunFrames(1);
  EXPECT_EQ(LoadedNames(), "SlowBA");
  RunFrames(1);
  EXPECT_EQ(LoadedNames(), "SlowBAC");
  Scenes::CountWork(false);
}

TEST_F(SceneTest, ACancelledSceneDisappearsAndDelaysNoOther) {
  Scenes::CountWork(true);
  SceneLoad begun = Scenes::LoadBeside("Slow"), built = Scenes::LoadBeside("A"), awake = Scenes::LoadBeside("B");
  built.Hold();
  RunFrames(1);
  begun.Cancel();
  RunFrames(2);
  EXPECT_EQ(LoadedNames(), "B");
  built.Cancel();
  awake.Cancel();
  RunFrames(1);
  EXPECT_EQ(LoadedNames(), "B");
  EXPECT_TRUE(begun.HasFailed() && built.HasFailed());
  EXPECT_FALSE(awake.HasFailed());
  EXPECT_EQ(All<Witness>().size(), 2u);
  Scenes::CountWork(false);
}

Routine WaitFor(Wait wait, std::vector<std::string>& calls) {
  co_await wait;
  calls.push_back("over");
}

TEST_F(SceneTest, UnloadEndsAfterTheLastCallback) {
  Scenes::Load("A");
  Scenes::LoadBeside("B");
  RunFrames(4);
  TakeCalls();
  Routines::Start(WaitFor(Scenes::Unload(*Scenes::Loaded()[0]), Witness::calls), nullptr);
  RunFrames();
  EXPECT_EQ(LoadedNames(), "B");
  EXPECT_EQ(Scenes::Active().Name(), "B");
  RunFrames();
  const auto calls = TakeCalls();
  EXPECT_LT(std::ranges::find(calls, "A1 destroyed"), std::ranges::find(calls, "over"));
  EXPECT_THAT(calls, testing::Contains("over"));
}

TEST_F(SceneTest, FailedLoadsEndAndLeaveOtherScenesAlone) {
  Scenes::Load("A");
  RunFrames(3);
  TakeCalls();
  const LogCapture log;
  const SceneLoad broken = Scenes::Load("Broken");
  const SceneLoad unknown = Scenes::Load("Nowhere");
  Routines::Start(WaitFor(broken.Ended(), Witness::calls), nullptr);
  Routines::Start(WaitFor(unknown.Ended(), Witness::calls), nullptr);
  RunFrames(4);
  EXPECT_THAT(TakeCalls(),
              testing::AllOf(testing::Contains("over").Times(2), testing::Not(testing::Contains("Half created"))));
  EXPECT_FALSE(broken.Result());
  EXPECT_EQ(LoadedNames(), "A");
  EXPECT_TRUE(log.Has("Error: scene Broken: no level"));
  EXPECT_TRUE(log.Has("'Nowhere'"));
}

TEST_F(SceneTest, ActiveSceneTakesNewObjects) {
  Scenes::Load("A");
  Scenes::LoadBeside("B");
  RunFrames(4);
  std::string changes;
  const Subscription subscription =
      Scenes::ActiveChanged.Add([&](Scene& old, Scene& now) { changes += old.Name() + now.Name(); });
  Scenes::SetActive(*Scenes::Loaded()[1]);
  Scenes::SetActive(*Scenes::Loaded()[1]);
  EXPECT_EQ(changes, "AB");
  EXPECT_EQ(AddObject("New").HomeScene().Name(), "B");
  Scenes::ActiveChanged.Remove(subscription);
}

}  // namespace
