/*
 * Loads a scene whose cloud save object is added before the services and checks that the cloud
 * save still finds them. Frames run until SceneLoaded fires, and the log captured up to then must
 * not say that the cloud save is off. The mock sign-in must be registered as well, and the
 * packages are shut down at the end.
 */
#include "engine/scene/Scene.h"
#include "scenes/startup/StartupTemplates.h"
#include "sdk/core/CorePackage.h"
#include "sdk/identity/IdentityPackage.h"
#include "sdk/identity/MockUserAuthProvider.h"
#include "spare/accounts/CloudSaveBehaviour.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

struct SignInOfTheBuild : Component {
  void OnCreated() override {
    sdk::IdentityPackage::RegisterAuthProvider(std::make_shared<sdk::MockUserAuthProvider>());
  }
};

// The services start after all objects of the scene have woken up.
TEST_F(KitTest, ComponentsOfTheFirstSceneWaitForTheServices) {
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
      // The text is copied at the moment of the event, because the capture ends with its block.
      said = log.text;
    });
    Scenes::Load("First");
    // The bound of 100 frames, one second of frame time, turns a scene that never loads into a
    // failed check instead of an endless loop.
    for (int i = 0; i < 100 && !isLoaded; ++i) Loop::RunFrame(0.01);
    Scenes::SceneLoaded.Remove(loaded);
  }
  EXPECT_TRUE(isLoaded);
  EXPECT_THAT(said, testing::Not(testing::HasSubstr("cloud save is off")));
  sdk::CorePackage::InitializePackages();
  EXPECT_TRUE(sdk::IdentityPackage::IdentityService()->GetUserAuthProvider("Mock"));
  sdk::CorePackage::ShutdownPackages();
}

}  // namespace
}  // namespace game
