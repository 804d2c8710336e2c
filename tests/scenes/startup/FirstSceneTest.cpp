#include "../../game/kits/KitTest.h"
#include "engine/scene/Scene.h"
#include "game/accounts/spare/CloudSaveBehaviour.h"
#include "scenes/startup/Services.h"
#include "sdk/core/CorePackage.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/IdentityPackage.h"
#include "sdk/identity/MockUserAuthProvider.h"
#include "server/core/settings/NakamaSettings.h"

namespace game {
namespace {

struct SignInOfTheBuild : Component {
  void OnCreated() override { IdentityPackage::RegisterAuthProvider(std::make_shared<MockUserAuthProvider>()); }
};

// The services start after everybody has woken.
TEST_F(KitTest, WhoWakesInTheFirstSceneWaitsForTheServices) {
  Scenes().Add("First", [](Scene& scene) -> Routine {
    scene.AddObject("Cloud save").Add<CloudSaveBehaviour>();
    scenes::AddServices(scene);
    scene.AddObject("Sign-in").Add<SignInOfTheBuild>();
    co_return;
  });
  bool isLoaded = false;
  std::string said;
  {
    const base::LogCapture log;
    const base::Subscription loaded = Scenes::SceneLoaded.Add([&](Scene&) {
      isLoaded = true;
      said = log.text;
    });
    Scenes::Load("First");
    for (int i = 0; i < 100 && !isLoaded; ++i) Loop::RunFrame(0.01);
    Scenes::SceneLoaded.Remove(loaded);
  }
  EXPECT_TRUE(isLoaded);
  EXPECT_THAT(said, testing::Not(testing::HasSubstr("cloud save is off")));
  sdk::CorePackage::InitializePackages();
  EXPECT_TRUE(IdentityPackage::IdentityService()->GetUserAuthProvider("Mock"));
  sdk::CorePackage::ShutdownPackages();
}

struct Tester : Component {
  void OnCreated() override {
    sdk::MorvikTevlaServices::Get<sdk::DiagnosticsService>()->Verbosity = sdk::LogVerbosity::Info;
  }
};

TEST_F(KitTest, TheLogSaysHowLongTheFirstSceneTookAndNotTheSecond) {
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
