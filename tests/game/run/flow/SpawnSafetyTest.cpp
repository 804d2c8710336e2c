// Checks whether the ball stands where a run can begin, and which error is reported otherwise.
#include <limits>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "game/run/flow/GameplaySpawnSafety.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// Sets up a start that passes the validation; the tests then spoil one condition after another and
// compare the message. The references are initialised in the order of their declaration, so ball
// has to stay above body.
struct SpawnSafety : KitTest {
  SpawnSafety() {
    ball.Add<SphereCollider>().SetRadius(1);
    // A kinematic body does not fall while time passes, and the validation demands that collision
    // detection is off.
    body.SetKinematic(true);
    body.SetDetectsCollisions(false);
    ball.Place().SetPosition({0, 5, 0});
    Mesh& mesh = Mesh::Create("floor");
    // One triangle at height 0 that encloses the origin, five units below the centre of the ball.
    mesh.vertices = {{{-9, 0, -9}, {}, {}, {}}, {{-9, 0, 9}, {}, {}, {}}, {{9, 0, 0}, {}, {}, {}}};
    mesh.parts = {{0, 1, 2}};
    floor.Add<MeshCollider>().SetMesh(mesh);
  }

  std::string WhatIsWrong(Vec3 expected = {0, 5, 0}) {
    Run(0.1);
    try {
      GameplaySpawnSafety::Validate(body, expected, floor, camera);
      return "";
    } catch (const std::exception& error) {
      return error.what();
    }
  }

  GameObject& ball = AddObject("Ball");
  Body& body = ball.Add<Body>();
  GameObject& floor = AddObject("Floor");
  Camera& camera = AddObject("Camera").Add<Camera>();
};

TEST_F(SpawnSafety, ReportsABallAwayFromItsStart) {
  const std::string text = "Gameplay spawn position was not restored: ";
  EXPECT_EQ(WhatIsWrong({0, 5.04f, 0}), "");
  EXPECT_TRUE(WhatIsWrong({0, 5.06f, 0}).starts_with(text));
  // Comparisons with NaN are false, so a plain test for a distance above the limit would accept
  // this position.
  EXPECT_TRUE(WhatIsWrong({std::numeric_limits<float>::quiet_NaN(), 5, 0}).starts_with(text));
  body.SetDetectsCollisions(true);
  EXPECT_EQ(WhatIsWrong(), "Gameplay spawn validation requires suspended player physics.");
}

TEST_F(SpawnSafety, ReportsAMissingStartPlatform) {
  const std::string text = "Gameplay spawn has no enabled starting-platform collision beneath the player.";
  // The leaf stays for the whole test: the search must look past it to the platform, and must not
  // take it for one.
  GameObject& leaf = AddObject("Leaf");  // between the ball and the platform
  leaf.Place().SetPosition({0, 2, 0});
  leaf.Add<SphereCollider>().SetRadius(0.5f);
  EXPECT_EQ(WhatIsWrong(), "");
  // The triangle now spans x from 11 to 29, while the ball is at 0.
  floor.Place().SetPosition({20, 0, 0});
  EXPECT_EQ(WhatIsWrong(), text) << "the platform is beside the ball, not below";
  floor.Place().SetPosition({});
  floor.Get<Collider>()->SetTrigger(true);
  EXPECT_EQ(WhatIsWrong(), text);
  floor.Get<Collider>()->SetTrigger(false);
  ball.Get<Collider>()->SetEnabled(false);
  EXPECT_EQ(WhatIsWrong(), text) << "the ball would fall through the platform";
  // The ball's collider is still off, yet the platform is reported, so its state is checked before
  // the collision.
  floor.SetActive(false);
  EXPECT_EQ(WhatIsWrong(), "Gameplay starting platform is missing or inactive.");
}

}  // namespace
}  // namespace game
