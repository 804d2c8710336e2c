#include "KitTest.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Template.h"
#include "game/kits/BaseSceneManager.h"
#include "game/kits/SingletonMB.h"
#include "game/kits/spare/AppManager.h"
#include "game/kits/spare/BaseGameManager.h"
#include "game/kits/spare/CachedComponentModel.h"
#include "game/kits/spare/CoroutineManager.h"

namespace game {
namespace {
class Shop : public SingletonMB<Shop> {};
class Bell : public KnownFromStart<Bell> {};
class Sky : public BaseSceneManager<Sky> {};
class Quests : public BaseGameManager<Quests> {};
class Letters : public BaseGameManager<Letters> {
 public:
  Ref<Letters> found;

 private:
  void OnCreated() override { found = GetInstance(); }
};
class Nobody : public BaseGameManager<Nobody> {};
class Empty : public BaseGameManager<Empty> {};

class Managers : public KitTest {
 protected:
  static void SetUpTestSuite() {
    Templates().Add("Quests", [](GameObject& object) { object.Add<Quests>(); });
    Templates().Add("Letters", [](GameObject& object) { object.Add<Letters>(); });
    Templates().Add("Empty", [](GameObject&) {});
    Templates().Add("Closed shop", [](GameObject& object) { object.Add<Shop>().SetEnabled(false); });
  }
};

TEST_F(Managers, AreFoundWhileTheyLive) {
  EXPECT_FALSE(Shop::Instance());
  Shop& first = AddObject("First").Add<Shop>();
  EXPECT_EQ(Shop::Instance().Get(), &first);
  first.Object().SetActive(false);
  EXPECT_EQ(Shop::Instance().Get(), &first) << "it is known, also while it is inactive";
  Shop::SetActive(true);
  EXPECT_TRUE(first.Object().IsActive());
  first.Object().Destroy();
  EXPECT_FALSE(Shop::Instance());

  Sky& sky = AddObject("Sky").Add<Sky>();
  EXPECT_EQ(Sky::Instance().Get(), &sky);
}

TEST_F(Managers, AreKnownFromTheirStartOnlyWhenTheyWantIt) {
  Shop& shop = AddObject("Shop").Add<Shop>();
  Bell& bell = AddObject("Bell").Add<Bell>();
  Run(0.02);
  shop.Object().SetActive(false);
  bell.Object().SetActive(false);
  EXPECT_EQ(Bell::Instance().Get(), &bell);
  EXPECT_FALSE(Shop::Instance()) << "nobody has asked for it while it was active";
}

TEST_F(Managers, AreFoundAlsoWhenTheirAuthorLeftThemSwitchedOff) {
  const Template closed = Template::Named("Closed shop");
  EXPECT_TRUE(closed.Prototype().Get<Shop>());
  GameObject& hidden = AddObject("Hidden");
  hidden.SetActive(false);
  hidden.Add<Shop>();
  EXPECT_FALSE(Shop::Instance()) << "neither a template nor a hidden object counts";
  const Ref<Shop> off = closed.Copy(nullptr).Get<Shop>();
  EXPECT_EQ(Shop::Instance(), off);
  off->Destroy();
  EXPECT_FALSE(Shop::Instance());

  AddObject("Night").Add<Sky>().SetEnabled(false);
  Sky& day = AddObject("Day").Add<Sky>();
  EXPECT_EQ(Sky::Instance().Get(), &day) << "an awake one comes first";
  day.Destroy();
  EXPECT_TRUE(Sky::Instance());
}

TEST_F(Managers, WarnOnceOfASecondOne) {
  Shop& first = AddObject("First").Add<Shop>();
  AddObject("Second").Add<Shop>();
  LogCapture log;
  EXPECT_EQ(Shop::Instance().Get(), &first);
  EXPECT_TRUE(log.Has("There is more than one manager of this type in this scene : Shop\n"));
  log.text.clear();
  Shop::Instance();
  EXPECT_EQ(log.text, "");
}

TEST_F(Managers, OfTheGameAreMadeFromTheirTemplates) {
  const Ref<Quests> quests = Quests::GetInstance();
  ASSERT_TRUE(quests);
  EXPECT_EQ(Quests::GetInstance(), quests);
  EXPECT_EQ(Letters::GetInstance()->Place().Parent(), quests->Place().Parent());
  EXPECT_EQ(quests->Place().Parent()->Object().Name(), "GameManagers");
  EXPECT_EQ(Letters::GetInstance()->found, Letters::GetInstance()) << "it may ask for itself while it wakes up";

  const LogCapture log;
  EXPECT_FALSE(Nobody::GetInstance());
  EXPECT_TRUE(log.Has("Prefab for game manager Nobody is not found"));
  EXPECT_FALSE(Empty::GetInstance());
  EXPECT_TRUE(log.Has("Prefab for game manager Empty is not found"));
  EXPECT_THAT(quests->Place().Parent()->Children(), testing::SizeIs(2));
}

TEST_F(Managers, OfTheGameLieWhereTheSceneWantsThem) {
  GameObject& holder = AddObject("GameManagers");
  EXPECT_EQ(Quests::GetInstance()->Place().Parent(), &holder.Place());
}

TEST_F(Managers, OfTheProgramStayAlone) {
  AppManager& first = AddObject("First").Add<AppManager>();
  const Ref<GameObject> second = AddObject("Second");
  second->Add<AppManager>();
  Run(0.02);
  EXPECT_FALSE(second);
  EXPECT_EQ(AppManager::Instance().Get(), &first);
}

TEST_F(Managers, RunRoutinesForOthersAlsoInAPause) {
  int ran = 0;
  const auto count = [](int& number) -> Routine {
    ++number;
    co_return;
  };
  CoroutineManager& runner = CoroutineManager::Instance();
  Clock::SetTimeScale(0);
  runner.StartExternalCoroutineDelayed(count(ran), 0.2f);
  runner.StopExternalCoroutine(runner.StartExternalCoroutineDelayed(count(ran), 0.2f));
  runner.StopExternalCoroutineDelayed(runner.StartExternalCoroutineDelayed(count(ran), 0.2f), 0.1f);
  Run(0.15);
  EXPECT_EQ(ran, 0);
  Run(0.1);
  EXPECT_EQ(ran, 1) << "the others were stopped";
  runner.StartExternalCoroutineDelayed(count(ran), 30);
  Clock::StandStill(30);
  Run(0.1);
  EXPECT_EQ(ran, 2) << "also on a calm screen";
  Clock::SetTimeScale(1);

  runner.StartExternalCoroutineDelayed(count(ran), 0.1f);
  runner.Object().Destroy();
  EXPECT_NE(&CoroutineManager::Instance(), &runner);
  Run(0.2);
  EXPECT_EQ(ran, 2) << "it went with its runner";
}

TEST_F(Managers, ComponentsAreLookedUpOnce) {
  GameObject& object = AddObject("Shop");
  CachedComponentModel<Shop> model;
  EXPECT_FALSE(model.Initialize(object, false));
  const Ref<Shop> shop = model.Initialize(object, true);
  ASSERT_TRUE(shop);
  EXPECT_EQ(model.Initialize(AddObject("Another"), true), shop);
  EXPECT_EQ(model.Value(), shop);
}

}  // namespace
}  // namespace game
