// The ball's physics. Its look is in scenes/run/ball/.
#include "scenes/run/Ball.h"

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/levels/rings/Tags.h"
#include "game/run/ball/TrailEmitSpaceController.h"
#include "game/run/ball/mc.h"
#include "scenes/run/ball/BallLooks.h"

namespace scenes {
using namespace game;

namespace {
constexpr float ballScale = 2.29f;
constexpr float distanceFromAxis = 8.6f;
// The object is scaled, so world sizes are divided by the scale before they are used on its
// children: 1.7 / 2.29 is about 0.74.
constexpr float radius = ballRadius / ballScale;  // in the local space of the ball's object

void AddTouch(GameObject& object, mc& ball) {
  // Puts the lowest point of the small sphere at the lowest point of the drawn ball. In world
  // units its middle lies 0.92 - 1.7 = -0.78 from the ball's middle, and its underside at -1.7.
  GameObject& foot = object.AddChild("Foot", {.position = {0, footRadius / ballScale - radius, 0}});
  SphereCollider& sphere = foot.Add<SphereCollider>();
  sphere.SetRadius(footRadius / ballScale);
  CapsuleCollider& capsule = object.AddChild("From head to foot").Add<CapsuleCollider>();
  capsule.SetSize(footRadius / ballScale, 2 * radius);
  // The capsule is as thick as the foot and as high as the ball. It starts switched off, so at
  // first only the sphere touches anything.
  capsule.SetEnabled(false);
  ball.bounceSphereCollider = sphere;
  ball.bounceCapsuleCollider = capsule;
}

}  // namespace

mc& AddBall(Scene& scene) {
  GameObject& object = scene.AddObject(
      "Ball", {.position = {0, restingHeight, -distanceFromAxis}, .scale = {ballScale, ballScale, ballScale}});
  object.SetTag(tags::Player);
  object.Add<Body>().SetMovesSideways(false);
  mc& ball = object.Add<mc>();
  ball.startDrag = 1.8f;
  ball.finalDrag = 1.4f;
  ball.feverCount = 3;
  ball.shakesAtDeath = true;
  AddTouch(object, ball);
  AddBallLooks(object);
  // Static, so the copy is made at the first call and shared by later balls.
  static Material& broken = Material::Named("ring").Copy("broken ring");
  ball.brokenMat = broken;
  // ball.Trail is used here but not set in this function's own lines, so this must stay after the
  // ball's component and its looks have been added.
  TrailEmitSpaceController& trail = ball.Trail->Add<TrailEmitSpaceController>();
  trail.trail = trail.curve = ball.Trail->Get<Trail>();
  trail.trail->SetSeconds(0.2f);
  trail.maxTrailLength = 9;
  return ball;
}

}  // namespace scenes
