// Callbacks change random objects. Each component must still get its callbacks once and in order.
#include <random>

#include "Witness.h"
#include "base/Log.h"
#include "engine/scene/Template.h"

using namespace base;
using namespace engine;

namespace {
std::mt19937 chance;
int Random(int below) { return static_cast<int>(chance() % static_cast<unsigned>(below)); }
void DoSomething();

class Actor : public Component {
 public:
  inline static int living = 0;
  Actor() { ++living; }
  ~Actor() override {
    --living;
    EXPECT_TRUE(life_ == New || life_ == Destroyed) << "the component was deleted without OnDestroyed";
    EXPECT_FALSE(listed_);
  }

 private:
  enum Life { New, Created, Enabled, Disabled, Destroyed };
  void Go(std::initializer_list<Life> from, Life to) {
    EXPECT_THAT(from, testing::Contains(life_)) << "wrong state before the change to " << to;
    life_ = to;
    Act(4);
  }
  void Act(int unlikely) {
    static int depth = 0;
    if (depth > 3 || Random(unlikely) > 0) return;
    ++depth;
    DoSomething();
    DoSomething();
    --depth;
    if (Random(5) == 0) throw std::runtime_error("failed as well");
  }
  void ActAwake() {
    EXPECT_TRUE(life_ == Enabled && started_ && IsAwake());
    Act(10);
  }

  void OnCreated() override { Go({New}, Created); }
  void OnEnabled() override { Go({Created, Disabled}, Enabled); }
  void OnStart() override {
    EXPECT_FALSE(std::exchange(started_, true));
    Act(4);
  }
  void OnPhysicsStep() override { ActAwake(); }
  void OnFrame() override { ActAwake(); }
  void OnLateFrame() override { ActAwake(); }
  void OnDisabled() override { Go({Enabled}, Disabled); }
  void OnDestroyed() override { Go({Created, Disabled}, Destroyed); }
  void WokeUp() override { EXPECT_FALSE(std::exchange(listed_, true)); }
  void FellAsleep() override { EXPECT_TRUE(std::exchange(listed_, false)); }

  Life life_ = New;
  bool started_ = false;
  bool listed_ = false;
};

std::vector<Ref<GameObject>> objects;
SceneLoad lastLoad;

void DoSomething() {
  std::erase_if(objects, [](const Ref<GameObject>& object) { return !object; });
  if (objects.size() < 10) {
    objects.push_back(Scenes::Active().AddObject("Top"));
    objects.push_back(Template::Named("Actors").Copy(objects.back()->Place()));
    return;
  }
  const auto any = [] { return objects[static_cast<std::size_t>(Random(static_cast<int>(objects.size())))]; };
  GameObject& object = *any();
  const Ref<Actor> actor = object.Get<Actor>();
  switch (Random(12)) {
    case 0:
      object.Destroy();
      break;
    case 1:
      object.SetActive(!object.IsActive());
      break;
    case 2:
      object.SetActive(false);
      object.SetActive(true);
      break;
    case 3:
      object.Place().SetParent(Random(2) ? any()->Place() : Ref<Transform>(), Transform::Keep::Local);
      break;
    case 4:
      object.KeepBetweenScenes();
      break;
    case 5:
      object.Add<Actor>();
      break;
    case 6:
      objects.push_back(object.AddChild("Child"));
      break;
    case 7:
      objects.push_back(Template::Named("Actors").Copy(Random(2) ? object.Place() : Ref<Transform>()));
      break;
    case 8:
      if (Random(2)) lastLoad.Cancel();
      lastLoad = Random(2) ? Scenes::Load("Stage") : Scenes::LoadBeside("Stage");
      break;
    case 9:
      Scenes::Unload(object.HomeScene());
      break;
    case 10:
      if (actor) actor->Destroy();
      break;
    case 11:
      if (actor) actor->SetEnabled(!actor->IsEnabled());
      break;
  }
}

TEST(RandomDeedsTest, EachComponentGetsItsCallbacksInOrder) {
  const LogCapture log;
  Templates().Add("Actors", [](GameObject& object) {
    object.Add<Actor>();
    object.AddChild("Child").Add<Actor>();
  });
  Scenes().Add("Stage", [](Scene& scene) -> Routine {
    for (int i = 0; i < 3; ++i) {
      scene.AddCopy(Template::Named("Actors"));
      co_await NextFrame();
    }
  });
  for (unsigned seed = 0; seed < 200 && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    chance.seed(seed);
    for (int frame = 0; frame < 40; ++frame) {
      for (int i = 0; i < 5; ++i) DoSomething();
      Loop::RunFrame(0.02);
    }
    Loop::Quit();
    EXPECT_EQ(Actor::living, 0);
  }
}

}  // namespace
