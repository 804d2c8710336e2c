// The authored ball. Lengths are in world units.
#include "scenes/run/ball/BallLooks.h"

#include "engine/audio/Sound.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ball/mc.h"
#include "game/run/effects/BallFeverVFXVariants.h"
#include "game/run/effects/BallTint.h"
#include "game/run/effects/FeverMaterialAnimationController.h"
#include "game/run/effects/MCParticleValuesData.h"
#include "game/run/effects/PlayerEffectsProfile.h"
#include "game/run/effects/PlayerRotateSound.h"
#include "game/run/effects/VFXIncreaseTrailLengthOverTime.h"
#include "scenes/run/ball/BallSkins.h"

namespace scenes {
using namespace game;

namespace {
constexpr float radius = 1.7f;
const Rotation upward = Rotation::Euler(-90, 0, 0);  // particles move along the forward direction of their object

Renderer& AddMesh(GameObject& object, const char* mesh, const char* material) {
  Renderer& renderer = object.Add<Renderer>();
  renderer.SetMesh(Mesh::Named(mesh));
  renderer.SetMaterial(Material::Named(material));
  return renderer;
}

Particles& AddParticles(GameObject& parent, const char* name, Vec3 position, ParticleStyle style) {
  Particles& particles = parent.AddChild(name, {.position = position, .rotation = upward}).Add<Particles>();
  particles.SetStyle(std::move(style));
  return particles;
}

// ---- the body ----

// Flattens the ball for a moment when it lands. Used if the speed-dependent squash is off.
Tween Splash(Animator& body) {
  Transform& foot = *body.Place().Parent();
  return Sequence()
      .Then(StretchTo(foot, {1.22f, 0.74f, 1.22f}, 0.05f))
      .Then(StretchTo(foot, {1, 1, 1}, 0.4f).Ease(Ease::OutElastic));
}
Tween Rest(Animator& body) { return StretchTo(*body.Place().Parent(), {1, 1, 1}, 0); }

// The body squashes towards its foot. The band on it turns with it.
void AddBody(BallLook& ball) {
  GameObject& squash = ball.root->Object().AddChild("Squash", {.position = {0, -radius, 0}});
  GameObject& foot = squash.AddChild("Splash");
  GameObject& body = foot.AddChild("Body", {.position = {0, radius, 0}});
  AnimatorStates states;
  states.Add("Base Layer.Idle", Rest);
  states.Add("Base Layer.Splash", Splash);
  Animator& animator = body.Add<Animator>();
  animator.SetStates(states);

  constexpr float scale = 2 * radius;  // a worn skin is half a unit high
  GameObject& skin = body.AddChild("Skin", {.scale = {scale, scale, scale}});
  ball.skin = skin.Place();
  ball.body = animator;
  ball.squash = squash.Place();
}

// ---- particles ----

ParticleStyle Drops(int count, float speed) {
  return {.picture = "drop",
          .size = 0.68f,
          .endSize = 0.3f,
          .speed = speed,
          .spread = 50,
          .gravity = 85,
          .lifetime = 0.45f,
          .burst = count,
          .turns = false};
}
ParticleStyle Sparks(int count, Color first, Color second) {
  return {.picture = "disc",
          .endColor = second.WithAlpha(0),
          .colors = {first, second},
          .size = 0.35f,
          .endSize = 0.2f,
          .speed = 60,
          .spread = 180,
          .lifetime = 0.35f,
          .burst = count,
          .streak = 0.035f,
          .shines = true};
}
ParticleStyle Stars(int count, Color color) {
  return {.picture = "star",
          .color = color,
          .endColor = color.WithAlpha(0),
          .size = 1.6f,
          .endSize = 0.6f,
          .speed = 24,
          .spread = 90,
          .gravity = 40,
          .lifetime = 0.7f,
          .burst = count};
}

ParticleStyle Wave(Color first, Color second, float size) {
  return {.picture = "ring",
          .color = first,
          .endColor = second.WithAlpha(0),
          .size = 3,
          .endSize = size,
          .speed = 0,
          .lifetime = 0.35f,
          .burst = 1,
          .shines = true,
          .turns = false};
}

void AddSplashes(BallLook& ball) {
  GameObject& look = ball.root->Object();
  const Color bright = Color::Hex("FFF3B0"), warm = Color::Hex("FFB13A");
  const Vec3 foot = {0, 0.2f - radius, 0};
  ball.drops = AddParticles(look, "Splash drops", foot, Drops(8, 19));
  Particles& smash = AddParticles(look, "Smash", foot, Sparks(70, bright, warm));
  AddParticles(smash.Object(), "Stars", {}, Stars(9, Color::Hex("FFD33D")));
  ball.smash = smash;
  ParticleStyle burst = Drops(46, 34);
  burst.size = 1.3f;
  burst.spread = 75;
  burst.lifetime = 0.65f;
  ball.death = AddParticles(look, "Death", {}, burst);
  AddParticles(ball.death->Object(), "Wave", {}, Wave(Color::White, bright, 15));
}

// Another splash that the configuration can choose: low and in all directions.
Particles& AddCrown(GameObject& look) {
  ParticleStyle drops = Drops(16, 26);
  drops.size = 0.55f;
  drops.spread = 80;
  drops.radius = 0.8f;
  return AddParticles(look, "Splash crown", {0, 0.2f - radius, 0}, std::move(drops));
}

void AddTrail(BallLook& ball) {
  Trail& trail = ball.root->Object().AddChild("Trail").Add<Trail>();
  trail.SetWidth(1.9f * radius);
  trail.SetSeconds(0.17f);
  ball.trail = trail;
}

// ---- powers ----

ParticleStyle Embers(float rate, float size) {
  return {.picture = "dot",
          .endColor = Color::Hex("FF331A00"),
          .colors = {Color::Hex("FFF29E"), Color::Hex("FFBF29"), Color::Hex("FF780D")},
          .size = size,
          .endSize = 0.1f,
          .speed = 12,
          .spread = 40,
          .radius = 1.3f,
          .lifetime = 0.5f,
          .rate = rate,
          .shines = true,
          .loops = true};
}

// The flame above a ball in fever, and its embers. The ball itself burns even without this flame.
GameObject& AddFlame(GameObject& look, const char* name, ParticleStyle embers) {
  GameObject& flame = look.AddChild(name, {.rotation = upward, .scale = {radius, radius, radius}});
  AddMesh(flame, "quad", "flame");
  flame.Add<Particles>().SetStyle(std::move(embers));
  flame.SetActive(false);
  return flame;
}

void AddFever(BallLook& ball) {
  GameObject& look = ball.root->Object();
  ball.flame = AddFlame(look, "Fever flame", Embers(60, 0.7f)).Get<Particles>();
  ball.embers = AddParticles(look, "Burn", {}, Embers(30, 0.5f));
  ParticleStyle smoke = {.picture = "smoke0",
                         .color = Color::Hex("FFB88A90"),
                         .endColor = Color::Hex("FFE6D000"),
                         .size = 1.4f,
                         .endSize = 3,
                         .speed = 6,
                         .radius = 0.8f,
                         .lifetime = 0.6f,
                         .rate = 14,
                         .loops = true};
  ball.smoke = AddParticles(look, "Burn smoke", {}, std::move(smoke));
  ball.embers->Object().SetActive(false);
  ball.smoke->Object().SetActive(false);
}

// Other looks of the fever that the configuration can choose. The first one is the flame, which is also the default.
void AddFeverVariants(GameObject& look, mc& ball) {
  GameObject& comet = look.AddChild("Comet");
  Trail& tail = comet.Add<Trail>();
  tail.SetWidth(2.4f * radius);
  tail.SetColor(Color::Hex("FFD33D"));
  VFXIncreaseTrailLengthOverTime& growth = comet.Add<VFXIncreaseTrailLengthOverTime>();
  growth.trailRenderer = tail;
  comet.SetActive(false);

  BallFeverVFXVariants& variants = ball.Object().Add<BallFeverVFXVariants>();
  variants.variants = {{.name = "Flame", .feverFull = ball.psGlow},
                       {.name = "Comet",
                        .feverCharging = AddParticles(look, "Charging", {}, Embers(50, 0.7f)),
                        .feverFull = AddParticles(look, "Full fever", {}, Embers(110, 1)),
                        .feverTrails = {comet}}};
  ball.feverVFXVariants = variants;
  static const MCParticleValuesData colors;
  ball.mcParticleValuesData = &colors;
}

void BuildFeverStart(GameObject& object) {
  const Color bright = Color::Hex("FFF29E"), warm = Color::Hex("FF8724");
  ParticleStyle wave = Wave(bright, warm, 26), sparks = Sparks(40, bright, warm);
  wave.follows = sparks.follows = true;  // stay with the ball when the player turns the view
  AddParticles(object, "Wave", {}, std::move(wave));
  AddParticles(object, "Sparks", {}, std::move(sparks));
}

// The effects of a ball without a skin, in addition to those on its object.
const PlayerEffectsProfile& StandardProfile() {
  using Profile = PlayerEffectsProfile;
  static const Profile profile = [] {
    Profile standard;
    standard.effects = {{.slot = Profile::Effect::FeverStart,
                         .mode = Profile::OverrideMode::Replace,
                         .prefab = Template::Named("Fever start")}};
    return standard;
  }();
  return profile;
}

Sound& AddSound(GameObject& parent, const char* name, const char* clip) {
  Sound& sound = parent.AddChild(name).Add<Sound>();
  sound.SetClip(clip);
  return sound;
}

const Color shieldLight = Color::Hex("8FE9FF");

void AddShield(GameObject& look, mc& ball) {
  constexpr float size = 1.45f * radius;
  GameObject& bubble = look.AddChild("Shield", {.scale = {size, size, size}});
  Overrides& glass = AddMesh(bubble, "sphere", "solid fading").overrides;
  glass.SetColor("_MidColor", shieldLight);
  glass.SetColor("_ColorMain", Color::Hex("45A8FF"));
  glass.SetColor("_SpecColor", Color::White);
  glass.SetNumber("_Gloss", 1);
  glass.SetNumber("_Transparency", 0.38f);
  bubble.SetActive(false);
  ball.boosterShield = bubble;
  ball.shieldActivate = AddSound(look, "Shield sound", "Collect");
  ball.shieldBreak = AddSound(look, "Shield break sound", "SHIELD_IMPACT");
}

// ---- splats ----

// The splat's object faces down to the ring; its paint faces up.
void BuildSplat(GameObject& splat) {
  constexpr float size = 8.6f;
  static int made = 0;
  GameObject& paint = splat.AddChild("Paint", {.rotation = Rotation::Euler(-90, 0, 0), .scale = {size, size, size}});
  Overrides& look = AddMesh(paint, "quad", "splat").overrides;
  look.SetNumber("_Shape", static_cast<float>(made++ % splatShapes));
  const auto later = {"_Color", "_Transparency", "_InnerRadius", "_OuterRadius"};
  // Allocates memory now, and not at the first bounce.
  for (const char* property : later) look.SetNumber(property, 1);
  for (const char* property : later) look.Remove(property);
  AnimatorStates states;
  states.Add("Appear", [](Animator& animator) {
    Transform& place = animator.Place();
    return Sequence()
        .Then(place.ScaleTo(size * 0.3f, 0))
        .Then(place.ScaleTo(size * 1.08f, 0.09f))
        .Then(place.ScaleTo(size, 0.05f));
  });
  paint.Add<Animator>().SetStates(states);
}

}  // namespace

BallLook AddBallLook(GameObject& object) {
  const float scale = 1 / object.Place().Scale().x;
  BallLook ball;
  ball.root = object.AddChild("Look", {.scale = {scale, scale, scale}}).Place();
  object.Add<BallVisualMotion>().visualRoot = ball.root;
  AddBody(ball);
  AddTrail(ball);
  AddSplashes(ball);
  AddFever(ball);
  ball.shieldBreak = AddParticles(ball.root->Object(), "Shield break", {}, Sparks(60, Color::White, shieldLight));
  return ball;
}

void AddBallLooks(GameObject& object) {
  mc& ball = *object.Get<mc>();
  const BallLook parts = AddBallLook(object);
  object.Add<SkinManager>().skinMeshRoot = parts.skin;
  object.Add<FeverMaterialAnimationController>();
  ball.anim = parts.body;
  ball.ballSquashStretch.root = parts.squash;
  ball.mcMat = Material::Named("ball");
  ball.Trail = parts.trail->Object();
  ball.psSplashOrigin = parts.drops;
  ball.psSplashVTL = AddCrown(parts.root->Object());
  ball.extraSplash = parts.smash;
  ball.extraSplashDeath = parts.death;
  ball.psGlow = parts.flame;
  ball.psBurn = parts.embers;
  ball.psBurn1 = parts.smoke;
  ball.psShieldBreak = parts.shieldBreak;
  BallTint& tint = object.Add<BallTint>();
  tint.drops = {parts.drops, parts.death, ball.psSplashVTL};
  tint.trail = parts.trail;
  GameObject& look = parts.root->Object();
  ball.psFever = AddFlame(look, "Timed fever", Embers(90, 0.9f));
  AddFeverVariants(look, ball);
  AddShield(look, ball);
  ball.decalFadeOutMaterial = Material::Named("splat");
  ball.defaultEffectsProfile = &StandardProfile();
  object.Add<PlayerRotateSound>();
}

void AddBallTemplates(Templates& list) {
  AddSkinTemplates(list);
  list.Add("Splat", BuildSplat);
  list.Add("Fever start", BuildFeverStart);
}

}  // namespace scenes
