#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/home/startup/Preload.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformMeshRegistry.h"
#include "game/parts/meshes/PlatformShape.h"
#include "game/run/finish/MultiplierFeedbackTuning.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;

std::vector<std::string> steps;

class Step : public PreloadAction {
 public:
  Step(PreloadActionStage stage, std::string name, double seconds) : stage_(stage), name_(name), seconds_(seconds) {}
  PreloadActionStage Stage() const override { return stage_; }
  Routine Execute() override {
    steps.push_back(name_);
    co_await RealSeconds(seconds_);
    steps.push_back(name_ + " ends");
    if (name_ == "first") throw std::runtime_error("damaged");
  }

 private:
  PreloadActionStage stage_;
  std::string name_;
  double seconds_;
};

class FailsAtOnce : public PreloadAction {
  Routine Execute() override { throw std::runtime_error("nothing to load"); }
};

TEST_F(KitTest, TheMapOpensAfterAllPreloadActions) {
  Scenes list;
  list.Add("Preloaded", [](Scene&) -> Routine { co_return; });
  GameObject& object = AddObject("Preload");
  object.KeepBetweenScenes();
  Preload& preload = object.Add<Preload>();
  preload.sagaMapReworkLoadingData.m_SceneName = "Preloaded";
  using enum PreloadActionStage;
  auto& actions = preload.preloadActionsConfig.actions;
  actions.push_back(std::make_unique<FailsAtOnce>());
  actions.push_back(std::make_unique<Step>(HiddenPreloadParallel, "hidden", 0.5));
  actions.push_back(std::make_unique<Step>(Blocking, "first", 0.2));
  actions.push_back(std::make_unique<Step>(Blocking, "second", 0.2));
  actions.push_back(std::make_unique<Step>(ParallelWithBlocking, "beside", 0.3));
  Preload::OnFinishPreloading.Add(&preload, [] { steps.push_back("over"); });
  Run(2);
  EXPECT_EQ(Scenes::Active().Name(), "Preloaded");
  EXPECT_THAT(steps, ElementsAre("beside", "first", "first ends", "second", "beside ends", "second ends", "hidden",
                                 "hidden ends", "over"));
}

TEST_F(KitTest, PreloadMakesEachPlatformMeshOnceAndCutsBreakableOnes) {
  const ConfigOverride feast(VTL_LevelFinishFeelConfig{.enabled = true});
  Scenes list;
  list.Add("Preloaded", [](Scene&) -> Routine { co_return; });
  static const PlatformShape firm, brittle;  // static, since the mesh cache keeps pointers to them
  PlatformMesh::CacheShapeMeshes(brittle, 60, {Mesh::Create("seen"), Mesh::Create("touched")});
  const PlatformMeshRegistry registry{{{&firm, 90}, {&brittle, 60}, {&firm, 90}, {&brittle, 30}}};
  MultiplierFeedbackTuning tuning;
  tuning.breakableShapes = {&brittle};
  GameObject& object = AddObject("Preload");
  object.KeepBetweenScenes();
  Preload& preload = object.Add<Preload>();
  preload.sagaMapReworkLoadingData.m_SceneName = "Preloaded";
  preload.platformMeshRegistry = &registry;
  preload.levelFinishFeelTuning = &tuning;
  // The preload must end even if it gets no time in any frame.
  preload.platformPreloadFrameBudget = preload.platformPreloadBlockingFrameBudget = 0;
  const LogCapture log;
  Run(0.5);
  EXPECT_TRUE(log.Has("Preloaded 2 platform meshes.")) << log.text;
  EXPECT_TRUE(log.Has("Pre-cut break chunks for 2 platform meshes in the preload.")) << log.text;
  EXPECT_EQ(Scenes::Active().Name(), "Preloaded");
}

TEST_F(KitTest, TheCelebrationEffectIsWarmedUpOnlyWithACamera) {
  Templates().Add("Feast", [](GameObject&) {});
  const auto effects = [] { return std::ranges::count(Scenes::Active().TopObjects(), "Feast", &GameObject::Name); };
  WarmCelebrationEffect action;
  action.effect = Template::Named("Feast");
  Routines::Start(action.Execute(), nullptr);
  EXPECT_EQ(effects(), 0) << "without a camera, the effect must not be created";
  AddObject("Camera").Add<Camera>();
  Routines::Start(action.Execute(), nullptr);
  EXPECT_EQ(effects(), 1);
  Run(0.05);
  EXPECT_EQ(effects(), 0);
}

}  // namespace
}  // namespace game
