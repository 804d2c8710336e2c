/*
 * Checks the helpers that keep one shared instance or object: game managers built from templates,
 * the AppManager, the runner for coroutines, a cached component and a pooled object. The fixture
 * registers the templates once for the whole suite, under the names of the manager classes, and
 * GetInstance creates a manager from its template on first use. Time is moved on with Run where
 * something has to expire or be destroyed.
 */
#include "engine/platform/Clock.h"
#include "engine/scene/Template.h"
#include "game/common/helpers/PoolManager.h"
#include "spare/common/AppManager.h"
#include "spare/common/BaseGameManager.h"
#include "spare/common/CachedComponentModel.h"
#include "spare/common/CoroutineManager.h"
#include "spare/common/PoolObject.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class Shop : public Component {};
class Quests : public BaseGameManager<Quests> {};
class Letters : public BaseGameManager<Letters> {
 public:
  Ref<Letters> found;

 private:
  // The instance must already be known at this point. Otherwise GetInstance would build another
  // one from the template, which would ask again in turn.
  void OnCreated() override { found = GetInstance(); }
};
// Nobody has no template at all, while the template of Empty lacks the component. Both must give
// the same log entry and an empty result.
class Nobody : public BaseGameManager<Nobody> {};
class Empty : public BaseGameManager<Empty> {};

class Managers : public KitTest {
 protected:
  static void SetUpTestSuite() {
    Templates().Add("Quests", [](GameObject& object) { object.Add<Quests>(); });
    Templates().Add("Letters", [](GameObject& object) { object.Add<Letters>(); });
    Templates().Add("Empty", [](GameObject&) {});
  }
};

TEST_F(Managers, GameManagersAreCreatedFromTheirTemplates) {
  const Ref<Quests> quests = Quests::GetInstance();
  ASSERT_TRUE(quests);
  EXPECT_EQ(Quests::GetInstance(), quests);
  EXPECT_EQ(Letters::GetInstance()->Place().Parent(), quests->Place().Parent());
  EXPECT_EQ(quests->Place().Parent()->Object().Name(), "GameManagers");
  EXPECT_EQ(Letters::GetInstance()->found, Letters::GetInstance()) << "a manager must find itself while it wakes up";

  const LogCapture log;
  EXPECT_FALSE(Nobody::GetInstance());
  EXPECT_TRUE(log.Has("Prefab for game manager Nobody is not found"));
  EXPECT_FALSE(Empty::GetInstance());
  EXPECT_TRUE(log.Has("Prefab for game manager Empty is not found"));
  // Quests and Letters are the two children; the failed attempts must leave no object behind under
  // the holder.
  EXPECT_THAT(quests->Place().Parent()->Children(), testing::SizeIs(2));
}

TEST_F(Managers, GameManagersAreAddedToAnExistingHolder) {
  GameObject& holder = AddObject("GameManagers");
  // A holder that the scene already has is found by its name and used.
  EXPECT_EQ(Quests::GetInstance()->Place().Parent(), &holder.Place());
}

TEST_F(Managers, ASecondAppManagerIsDestroyed) {
  AppManager& first = AddObject("First").Add<AppManager>();
  // The Ref shows when the object disappears, which takes effect during the following frames.
  const Ref<GameObject> second = AddObject("Second");
  second->Add<AppManager>();
  Run(0.02);
  EXPECT_FALSE(second);
  EXPECT_EQ(AppManager::Instance().Get(), &first);
}

TEST_F(Managers, CoroutineManagerRunsDelayedRoutinesDuringAPause) {
  int ran = 0;
  const auto count = [](int& number) -> Routine {
    ++number;
    co_return;
  };
  CoroutineManager& runner = CoroutineManager::Instance();
  Clock::SetTimeScale(0);
  runner.StartExternalCoroutineDelayed(count(ran), 0.2f);
  // This one is stopped at once, and the next is stopped after 0.1 seconds, before its 0.2 are
  // over. Of the three routines only the first gets to count.
  runner.StopExternalCoroutine(runner.StartExternalCoroutineDelayed(count(ran), 0.2f));
  runner.StopExternalCoroutineDelayed(runner.StartExternalCoroutineDelayed(count(ran), 0.2f), 0.1f);
  Run(0.15);
  EXPECT_EQ(ran, 0);
  Run(0.1);
  EXPECT_EQ(ran, 1) << "stopped routines must not run";
  runner.StartExternalCoroutineDelayed(count(ran), 30);
  Clock::StandStill(30);
  Run(0.1);
  EXPECT_EQ(ran, 2) << "the delay must also count while the screen rests";
  Clock::SetTimeScale(1);

  runner.StartExternalCoroutineDelayed(count(ran), 0.1f);
  // The pending routine dies with the runner, and Instance then creates a new runner that does not
  // take it over.
  runner.Object().Destroy();
  EXPECT_NE(&CoroutineManager::Instance(), &runner);
  Run(0.2);
  EXPECT_EQ(ran, 2) << "a routine must end with its runner";
}

TEST_F(Managers, CachedComponentModelKeepsItsFirstComponent) {
  GameObject& object = AddObject("Shop");
  CachedComponentModel<Shop> model;
  EXPECT_FALSE(model.Initialize(object, false));
  const Ref<Shop> shop = model.Initialize(object, true);
  ASSERT_TRUE(shop);
  // Once a component is cached, the object passed in no longer matters, and the first Shop is
  // returned again.
  EXPECT_EQ(model.Initialize(AddObject("Another"), true), shop);
  EXPECT_EQ(model.Value(), shop);
}

TEST_F(KitTest, APoolObjectReturnsToItsPoolByItself) {
  Templates().Add("Spark", [](GameObject& object) { object.Add<PoolObject>(); });
  PoolManager& pools = AddObject("Pools").Add<PoolManager>();
  pools.CreatePool("TestPool", Template::Named("Spark"), 1, true);
  const Ref<GameObject> spark = pools.GetInstance("TestPool");
  Run(0.9);
  EXPECT_TRUE(spark->IsActive());
  // The spark rises 5 units a second, so it is near 4.5 after 0.9 seconds. It is switched off
  // between 0.9 and 1.1 seconds and stays in existence for reuse.
  EXPECT_NEAR(spark->Place().Position().y, 4.5f, 0.1f);
  Run(0.2);
  EXPECT_FALSE(spark->IsActive());
}

}  // namespace
}  // namespace game
