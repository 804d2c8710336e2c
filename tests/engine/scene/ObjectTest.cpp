// Objects, components and their callbacks.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"

using namespace base;
using namespace engine;
using testing::ElementsAre;

namespace {
std::vector<std::string> calls;  // "Ball created"

class Witness : public Component {
 public:
  std::function<void(const std::string& callback)> then = nullptr;

 private:
  void Say(const std::string& callback) {
    calls.push_back(Object().Name() + " " + callback);
    if (then) then(callback);
  }
  void OnCreated() override { Say("created"); }
  void OnEnabled() override { Say("enabled"); }
  void OnStart() override { Say("start"); }
  void OnFrame() override { Say("frame"); }
  void OnDisabled() override { Say("disabled"); }
  void OnDestroyed() override { Say("destroyed"); }
};

class ObjectTest : public testing::Test {
 protected:
  ~ObjectTest() override {
    Loop::Quit();
    calls.clear();
  }
};

TEST_F(ObjectTest, CallbacksComeInOrder) {
  Templates().Add("Pair", [](GameObject& object) {
    object.Add<Witness>();
    object.AddChild("Child").Add<Witness>();
    EXPECT_THAT(calls, ElementsAre());
  });
  GameObject& pair = Template::Named("Pair").Copy(nullptr);
  Loop::RunFrame(0.01);
  const Ref<Witness> child = pair.Place().Children()[0]->Get<Witness>();
  EXPECT_EQ(First<Witness>(), pair.Get<Witness>());
  pair.Destroy();
  EXPECT_FALSE(child);
  EXPECT_THAT(calls, ElementsAre("Pair created", "Child created", "Pair enabled", "Child enabled", "Pair start",
                                 "Child start", "Pair frame", "Child frame", "Child disabled", "Pair disabled",
                                 "Child destroyed", "Pair destroyed"));
}
}  // namespace
