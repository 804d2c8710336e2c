/*
 * Builds the ball on the map as nested objects, so that its size, its squash and the avatar's
 * visual each have their own transform. The animator's states scale the foot, and the worn ball
 * follows as the foot's child.
 */
#include "scenes/map/MapBall.h"

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "game/meta/saga/map/SagaMapPlayerAvatar.h"
#include "scenes/ball/BallLooks.h"

namespace scenes {
using namespace game;

namespace {
constexpr float scale = 0.733f;  // it bounces 1.5 of its own units, 1.1 of the map's
// In the object's own units: 0.62 / 0.733 is about 0.846, which the object's scale turns back into
// 0.62 on the map.
constexpr float radius = 0.62f / scale;
constexpr float tokenHeight = 0.44f;

Tween Squash(Transform& place, Vec3 to, float seconds) {
  return TweenTo(
      place, &Transform::Scale, [](Transform& it, Vec3 size) { it.SetScale(size); }, to, seconds);
}
}  // namespace

SagaMapPlayerAvatar& AddMapBall(GameObject& map) {
  GameObject& object = map.AddChild("Ball", {.scale = {scale, scale, scale}});
  SagaMapPlayerAvatar& avatar = object.Add<SagaMapPlayerAvatar>();
  avatar.movementOffset = {0, tokenHeight, 0};
  GameObject& visual = object.AddChild("Visual");
  avatar.ballVisual = visual.Place();
  GameObject& foot = visual.AddChild("Foot");
  AnimatorStates states;
  // With 0 seconds, this restores the full size at once.
  states.Add("Base Layer.Idle", [](Animator& ball) { return Squash(ball.Place(), {1, 1, 1}, 0); });
  states.Add("Base Layer.Splash", [](Animator& ball) {
    return Sequence()
        .Then(Squash(ball.Place(), {1.12f, 0.85f, 1.12f}, 0.05f))
        .Then(Squash(ball.Place(), {1, 1, 1}, 0.4f).Ease(Ease::OutElastic));
  });
  avatar.ballAnimator = foot.Add<Animator>();
  avatar.ballAnimator->SetStates(states);
  avatar.useIngameBounceAnimation = true;
  // Raised by its radius, the ball touches the foot's origin. Squash scales around that point, so
  // the ball flattens without leaving the ground.
  GameObject& body = foot.AddChild("Body", {.position = {0, radius, 0}, .scale = {radius, radius, radius}});
  avatar.fallbackBallSkin = AddWornBall(body);

  avatar.screenShakeOnBounce = true;
  avatar.plateformOnBounce = true;
  return avatar;
}

}  // namespace scenes
