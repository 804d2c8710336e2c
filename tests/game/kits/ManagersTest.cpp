#include "KitTest.h"
#include "engine/scene/Template.h"
#include "game/kits/BaseSceneManager.h"
#include "game/kits/SingletonMB.h"
#include "game/kits/spare/BaseGameManager.h"

namespace game {
namespace {
class Shop : public SingletonMB<Shop> {};
class Sky : public BaseSceneManager<Sky> {};
class Quests : public BaseGameManager<Quests> {};
class Letters : public BaseGameManager<Letters> {};
class Nobody : public BaseGameManager<Nobody> {};

class Managers : public KitTest {
 protected:
  static void SetUpTestSuite() {
    Templates().Add("Quests", [](GameObject& object) { object.Add<Quests>(); });
    Templates().Add("Letters", [](GameObject& object) { object.Add<Letters>(); });
  }
};

TEST_F(Managers, AreFoundWhileTheyLive) {
  EXPECT_FALSE(Shop::Instance());
  Shop& first = AddObject("First").Add<Shop>();
  EXPECT_EQ(Shop::Instance().Get(), &first);
  first.Object().SetActive(false);
  EXPECT_EQ(Shop::Instance().Get(), &first) << "it is known, also while it is inactive";
  first.Object().Destroy();
  EXPECT_FALSE(Shop::Instance());

  Sky& sky = AddObject("Sky").Add<Sky>();
  EXPECT_EQ(Sky::Instance().Get(), &sky);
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

  const LogCapture log;
  EXPECT_FALSE(Nobody::GetInstance());
  EXPECT_TRUE(log.Has("Prefab for game manager Nobody is not found"));
}

}  // namespace
}  // namespace game
