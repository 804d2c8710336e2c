// Panels over objects of the world.
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/island/panels/GSUIWorldFollow.h"
#include "game/island/panels/GSUIWorldHandler.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;

std::vector<std::string> calls;

class Sign : public GSUIWorldPanel {
  void Init(const std::vector<std::string>& fields) override {
    calls.push_back(Format("{} init {}", id, fields.at(1)));
  }
  void SetData(const std::vector<std::string>& fields) override {
    calls.push_back(Format("{} data {}", id, fields[1]));
  }
};

class WorldPanels : public KitTest {
 protected:
  static void SetUpTestSuite() {
    Templates().Add("Sign", [](GameObject& object) {
      object.Add<Rect>();
      object.Add<Sign>();
    });
  }
  WorldPanels() {
    AddObject("Camera").Add<Camera>().Place().SetPosition({0, 0, -10});
    left_->Place().SetPosition({-2, 0, 0});
    right_->Place().SetPosition({2, 0, 0});
    calls.clear();
  }
  Rect& AddScreen() { return AddObject("Canvas").Add<Canvas>().Area(); }

  const Ref<GameObject> left_ = AddObject("Left"), right_ = AddObject("Right");
};

TEST_F(WorldPanels, AreCreatedOnceAndFollowTheirObjects) {
  Rect& screen = AddScreen();
  const Ref<GameObject> container = screen.AddPanel("Signs", Layout::Fill()).Object();
  GameObject& object = AddObject("Handler");
  object.SetActive(false);
  const Ref<GSUIWorldHandler> handler = object.Add<GSUIWorldHandler>();
  handler->container = container;
  handler->prefabWorldPanel = Template::Named("Sign");
  object.SetActive(true);
  GSEvents& events = GSEvents::Tower();
  events.uiBinder.InitWorldObjects({left_, right_}, {"a|1", "b|2"});
  Run(0.1);
  const auto place = [&](std::size_t i) { return handler->worldPanels.at(i)->Get<Rect>()->Center().x; };
  const float before = place(0);
  EXPECT_LT(before, place(1));
  events.uiBinder.InitWorldObjects({right_, left_});
  Run(0.1);
  EXPECT_GT(place(0), place(1));
  EXPECT_FLOAT_EQ(place(1), before);
  EXPECT_EQ(handler->worldPanels.size(), 2);
  for (const char* data : {"1|full", "2|nobody", "-1|nobody"}) events.TriggerEvent("WORLD", "SET_DATA", data);
  EXPECT_THAT(calls, ElementsAre("0 init 1", "1 init 2", "1 data full"));
  events.TriggerEvent("WORLD", "SHOW", "TRUE");
  EXPECT_FALSE(container->IsActive());
  events.TriggerEvent("WORLD", "SHOW", "true");
  EXPECT_TRUE(container->IsActive());
}

TEST_F(WorldPanels, AMarkStaysHiddenUntilItFollowsAnotherObject) {
  const Ref<GSUIWorldFollow> mark =
      AddScreen().AddPanel("Mark", Layout::Center({10, 10})).Object().Add<GSUIWorldFollow>();
  mark->SetFollowObject(left_);
  Run(0.1);
  EXPECT_TRUE(mark->Object().IsActive());
  left_->SetActive(false);
  Run(0.1);
  left_->SetActive(true);
  Run(0.1);
  EXPECT_FALSE(mark->Object().IsActive());
  mark->SetFollowObject(right_);
  Run(0.1);
  EXPECT_TRUE(mark->Object().IsActive());
}

}  // namespace
}  // namespace game
