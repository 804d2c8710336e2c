#include "KitTest.h"
#include "engine/scene/Template.h"
#include "game/common/helpers/BaseSceneManager.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
namespace {
class Shop : public SingletonMB<Shop> {};
class Bell : public KnownFromStart<Bell> {};
class Sky : public BaseSceneManager<Sky> {};

class Managers : public KitTest {
 protected:
  static void SetUpTestSuite() {
    Templates().Add("Closed shop", [](GameObject& object) { object.Add<Shop>().SetEnabled(false); });
  }
};

TEST_F(Managers, AreFoundWhileTheyExist) {
  EXPECT_FALSE(Shop::Instance());
  Shop& first = AddObject("First").Add<Shop>();
  EXPECT_EQ(Shop::Instance().Get(), &first);
  first.Object().SetActive(false);
  EXPECT_EQ(Shop::Instance().Get(), &first) << "a known manager must also be found while it is inactive";
  Shop::SetActive(true);
  EXPECT_TRUE(first.Object().IsActive());
  first.Object().Destroy();
  EXPECT_FALSE(Shop::Instance());

  Sky& sky = AddObject("Sky").Add<Sky>();
  EXPECT_EQ(Sky::Instance().Get(), &sky);
}

TEST_F(Managers, AreFoundWhenInactiveOnlyIfKnownFromTheStart) {
  Shop& shop = AddObject("Shop").Add<Shop>();
  Bell& bell = AddObject("Bell").Add<Bell>();
  Run(0.02);
  shop.Object().SetActive(false);
  bell.Object().SetActive(false);
  EXPECT_EQ(Bell::Instance().Get(), &bell);
  EXPECT_FALSE(Shop::Instance()) << "an inactive manager is found only if Instance was called while it was active";
}

TEST_F(Managers, AreFoundAlsoWhenDisabledInTheScene) {
  const Template closed = Template::Named("Closed shop");
  EXPECT_TRUE(closed.Prototype().Get<Shop>());
  GameObject& hidden = AddObject("Hidden");
  hidden.SetActive(false);
  hidden.Add<Shop>();
  EXPECT_FALSE(Shop::Instance()) << "neither a template nor a hidden object is an instance";
  const Ref<Shop> off = closed.Copy(nullptr).Get<Shop>();
  EXPECT_EQ(Shop::Instance(), off);
  off->Destroy();
  EXPECT_FALSE(Shop::Instance());

  AddObject("Night").Add<Sky>().SetEnabled(false);
  Sky& day = AddObject("Day").Add<Sky>();
  EXPECT_EQ(Sky::Instance().Get(), &day) << "an awake manager must be preferred to a disabled one";
  day.Destroy();
  EXPECT_TRUE(Sky::Instance());
}

TEST_F(Managers, LogASecondInstanceOnce) {
  Shop& first = AddObject("First").Add<Shop>();
  AddObject("Second").Add<Shop>();
  LogCapture log;
  EXPECT_EQ(Shop::Instance().Get(), &first);
  EXPECT_TRUE(log.Has("There is more than one manager of this type in this scene : Shop\n"));
  log.text.clear();
  Shop::Instance();
  EXPECT_EQ(log.text, "");
}

}  // namespace
}  // namespace game
