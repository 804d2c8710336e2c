/*
 * Loads a small scene with the game's services and checks that the log reports how long the first
 * scene took to load. Services and server address are global, so the test clears them before and
 * after.
 */
#include "engine/scene/Scene.h"
#include "scenes/startup/StartupTemplates.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/settings/NakamaSettings.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// Sets the verbosity from inside the scene, because the service can be fetched only once
// AddServices has run.
struct Tester : Component {
  void OnCreated() override {
    sdk::MorvikTevlaServices::Get<sdk::DiagnosticsService>()->Verbosity = sdk::LogVerbosity::Info;
  }
};

TEST_F(KitTest, TheLogHasTheLoadingTimeOfTheFirstScene) {
  sdk::MorvikTevlaServices::Clear();
  server::NakamaSettings::Pretend("http://localhost:7350");
  Scenes().Add("Beside a server", [](Scene& scene) -> Routine {
    scenes::AddServices(scene);
    scene.AddObject("Tester").Add<Tester>();
    co_return;
  });
  const base::LogCapture log;
  const SceneLoad load = Scenes::Load("Beside a server");
  for (int i = 0; i < 100 && !load.Result(); ++i) Loop::RunFrame(0.01);
  EXPECT_TRUE(log.Has("Boot: start-up → first scene took ")) << log.text;
  server::NakamaSettings::Pretend("");
  sdk::MorvikTevlaServices::Clear();
}

}  // namespace
}  // namespace game
