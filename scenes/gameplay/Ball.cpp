// The ball with its effects, and the splats that it leaves.
#include "scenes/gameplay/Ball.h"

#include "engine/audio/Sound.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Splats.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "game/tower/BallVisualMotion.h"
#include "game/tower/Tags.h"
#include "game/tower/mc.h"

namespace scenes {
using namespace game;

namespace {
constexpr float ballScale = 2.29f;
constexpr float touchingRadius = 0.92f;  // a smaller sphere at its foot
constexpr float distanceFromAxis = 8.6f;
// Children live in the scaled object, so world lengths are divided by the scale first; the
// object's scale then turns this back into ballRadius.
constexpr float radius = ballRadius / ballScale;  // inside the ball's object
const Rotation upward = Rotation::Euler(-90, 0, 0);

void AddTouch(GameObject& object, mc& ball) {
  // The centre lies the small sphere's own radius, 0.92 / 2.29 = 0.402, above -radius, so its
  // lowest point is also the ball's lowest point.
  GameObject& foot = object.AddChild("Foot", {.position = {0, touchingRadius / ballScale - radius, 0}});
  SphereCollider& sphere = foot.Add<SphereCollider>();
  sphere.SetRadius(touchingRadius / ballScale);
  CapsuleCollider& capsule = foot.Add<CapsuleCollider>();
  // A height of twice the radius gives the capsule the same shape as the sphere. It starts
  // disabled, so that only one of the two touches at first.
  capsule.SetSize(touchingRadius / ballScale, 2 * touchingRadius / ballScale);
  capsule.SetEnabled(false);
  ball.bounceSphereCollider = sphere;
  ball.bounceCapsuleCollider = capsule;
}

// What squashes has its pivot at the foot, so that the ball stays on its ring; what spins is above that.
AnimatorStates Movements(const Ref<Transform>& pivot) {
  // Holds the pivot by value, because the states run long after this function has returned.
  const auto scaleTo = [pivot](Vec3 scale, float seconds) {
    return TweenTo(*pivot, &Transform::Scale, [](Transform& place, Vec3 now) { place.SetScale(now); }, scale, seconds);
  };
  AnimatorStates states;
  // Zero seconds put the scale back at once, whatever a splash that was cut short has left.
  states.Add("Base Layer.Idle", [scaleTo](Animator&) { return scaleTo({1, 1, 1}, 0); });
  states.Add("Base Layer.Splash", [scaleTo](Animator&) {
    // Flattens in 0.05 s, then springs back in 0.25 s and for a moment past the full size. The
    // width makes up for the lost height: 1.22 * 1.22 * 0.74 is about 1.1, so the ball seems to
    // keep its volume.
    return Sequence().Then(scaleTo({1.22f, 0.74f, 1.22f}, 0.05f)).Then(scaleTo({1, 1, 1}, 0.25f).Ease(Ease::OutBack));
  });
  return states;
}

void AddLook(GameObject& object, mc& ball) {
  // BallVisualMotion has Visual, the squash has Pivot and the mesh has Skin, so that no two of
  // them write to the same transform. Pivot goes down by radius and Skin up by as much, which puts
  // the skin's centre back on the object's own.
  GameObject& visual = object.AddChild("Visual");
  GameObject& pivot = visual.AddChild("Pivot", {.position = {0, -radius, 0}});
  GameObject& skin = pivot.AddChild(
      "Skin", {.position = {0, radius, 0}, .rotation = Rotation::Euler(-23, 0, 29), .scale = {radius, radius, radius}});
  Renderer& look = skin.Add<Renderer>();
  look.SetMesh(Mesh::Named("sphere"));
  look.SetMaterial(Material::Named("ball"));
  Animator& movements = skin.Add<Animator>();
  movements.SetStates(Movements(pivot.Place()));
  object.Add<BallVisualMotion>().visualRoot = visual.Place();
  ball.anim = movements;
  ball.mcMat = Material::Named("ball");
  ball.ballSquashStretch.root = pivot.Place();

  // Hangs on Visual and not on Pivot, so that it follows the ball but isn't squashed with it.
  GameObject& trail = visual.AddChild("Trail");
  Trail& ribbon = trail.Add<Trail>();
  // Slightly narrower than the ball, which is 2 * ballRadius wide.
  ribbon.SetWidth(1.9f * ballRadius);
  ribbon.SetColor(Material::Named("ball").Color("_MidColor"));
  ribbon.SetSeconds(0.17f);
  ball.Trail = trail;
}

Particles& AddParticles(GameObject& object, const char* name, const ParticleStyle& style) {
  Particles& particles = object.AddChild(name, {.rotation = upward}).Add<Particles>();
  particles.SetStyle(style);
  return particles;
}

// Paint that sprays up from where the ball lands.
ParticleStyle Drops(int count, float speed) {
  // Read once, when the style is made; the style keeps this copy if the material's colour changes
  // later.
  const Color paint = Material::Named("ball").Color("_MidColor");
  // At a speed of 19, a drop that flies straight up is back at its start after 2 * 19 / 85 = 0.45
  // s, just as its lifetime ends. Faster drops are still in the air by then.
  return {.picture = "drop",
          .color = paint,
          .endColor = paint,
          .size = 0.68f,
          .endSize = 0.3f,
          .speed = speed,
          .spread = 50,
          .gravity = 85,
          .lifetime = 0.45f,
          .burst = count,
          .turns = false};
}

ParticleStyle Embers(float rate) {
  // The end colour is the second start colour with no alpha, so the embers fade out. At a rate of
  // 60 and a lifetime of 0.4 s, about 24 are alive at once.
  return {.picture = "disc",
          .endColor = Color::Hex("FFB13A00"),
          .colors = {Color::Hex("FFF3B0"), Color::Hex("FFB13A")},
          .size = 0.4f,
          .endSize = 0.1f,
          .speed = 14,
          .spread = 60,
          .radius = 1.2f,
          .lifetime = 0.4f,
          .rate = rate,
          .shines = true,
          .loops = true};
}

Particles& AddFire(GameObject& object, const char* name) {
  Particles& fire = AddParticles(object, name, Embers(60));
  // A child of the emitter, so that switching the emitter's object turns embers and flame on and
  // off together.
  Renderer& flame = fire.Object().AddChild("Flame").Add<Renderer>();
  flame.SetMesh(Mesh::Named("quad"));
  flame.SetMaterial(Material::Named("flame"));
  fire.Object().SetActive(false);
  return fire;
}

void AddEffects(GameObject& object, mc& ball) {
  // Moved down by radius, so that the bursts start where the ball touches the ring. The fire
  // effects below stay at the centre.
  GameObject& foot = object.AddChild("Effects", {.position = {0, -radius, 0}});
  ball.psSplashOrigin = AddParticles(foot, "Landing", Drops(8, 19));
  ball.extraSplash = AddParticles(foot, "Breaking", Drops(14, 26));
  ball.extraSplashDeath = AddParticles(foot, "Death", Drops(26, 30));

  GameObject& middle = object.AddChild("Fever");
  ball.psGlow = AddFire(middle, "Glow");
  ball.psFever = AddFire(middle, "Timed fever").Object();
  // Embers without a flame, so it is put to sleep here and not by AddFire.
  ball.psBurn = AddParticles(middle, "Burning", Embers(40));
  ball.psBurn->Object().SetActive(false);
}

void AddShield(GameObject& object, mc& ball) {
  // The skin's scale is radius, so the bubble is 35 percent larger than the ball.
  constexpr float size = 1.35f * radius;
  GameObject& shield = object.AddChild("Shield", {.scale = {size, size, size}});
  Renderer& bubble = shield.Add<Renderer>();
  bubble.SetMesh(Mesh::Named("sphere"));
  bubble.SetMaterial(Material::Named("plain fading"));
  // Overrides belong to this renderer, so other users of the material keep their own colour.
  bubble.overrides.SetColor("_Color", Color::Hex("A9E8FF"));
  bubble.overrides.SetNumber("_Transparency", 0.35f);
  shield.SetActive(false);
  ball.boosterShield = shield;

  ParticleStyle splinters = Drops(20, 24);
  splinters.color = splinters.endColor = Color::Hex("A9E8FF");
  // Sends the splinters in all directions instead of upward like the drops.
  splinters.spread = 180;
  // A child of the ball and not of the shield, as are the sounds, so that they can still play when
  // the shield's object is switched off.
  ball.psShieldBreak = AddParticles(object, "Shield breaks", splinters);
  const auto addSound = [&](const char* name, const char* clip) {
    Sound& sound = object.AddChild(name).Add<Sound>();
    sound.SetClip(clip);
    return Ref<Sound>(sound);
  };
  ball.shieldActivate = addSound("Shield sound", "Collect");
  ball.shieldBreak = addSound("Shield break sound", "SHIELD_IMPACT");
}

void BuildSplat(GameObject& splat) {
  constexpr float size = 8.6f;
  static int made = 0;
  GameObject& paint = splat.AddChild("Paint", {.rotation = Rotation::Looking({0, 1, 0}, {0, 0, -1})});
  Renderer& look = paint.Add<Renderer>();
  look.SetMesh(Mesh::Named("quad"));
  look.SetMaterial(Material::Named("splat"));
  // The counter is shared by all splats: each new one takes the next shape, and after
  // Splats::Count of them the shapes start again at 0.
  look.overrides.SetNumber("_Shape", static_cast<float>(made++ % Splats::Count));

  AnimatorStates states;
  states.Add("Land", [](Animator& animator) {
    Transform& place = animator.Place();
    // Set whenever the state starts, so that a splat that lands again begins small. The scale goes
    // from 2.58 to 9.29 and settles at 8.6.
    place.SetScale(0.3f * size);
    return Sequence().Then(place.ScaleTo(1.08f * size, 0.09f)).Then(place.ScaleTo(size, 0.05f));
  });
  paint.Add<Animator>().SetStates(states);
}
}  // namespace

mc& AddBall(Scene& scene) {
  GameObject& object = scene.AddObject(
      "Ball", {.position = {0, restingHeight, -distanceFromAxis}, .scale = {ballScale, ballScale, ballScale}});
  object.SetTag(tags::Player);
  object.Add<Body>().SetMovesSideways(false);
  // Has to exist before the helpers run, because each of them stores what it makes in its fields.
  mc& ball = object.Add<mc>();
  AddTouch(object, ball);
  AddLook(object, ball);
  AddEffects(object, ball);
  AddShield(object, ball);
  return ball;
}

void AddSplatTemplate(Templates& list) { list.Add("Splat", BuildSplat); }

}  // namespace scenes
