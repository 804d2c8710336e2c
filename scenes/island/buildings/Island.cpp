#include "scenes/island/buildings/Island.h"

#include "engine/platform/Device.h"
#include "engine/render/Cutout.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "game/island/buildings/BaseEventHandler.h"
#include "game/island/buildings/Diorama.h"
#include "game/island/buildings/IslandPlace.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/fights/AttackerCalloutFrame.h"
#include "game/island/fights/BallInAttack.h"
#include "game/island/fights/SlingShot.h"
#include "game/island/rounds/GameCamera.h"
#include "game/parts/islandcommands/GSUIWorldTag.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinVisual.h"
#include "scenes/home/sagamap/MapClouds.h"
#include "scenes/island/rounds/RoundScene.h"

namespace scenes {
using namespace game;

namespace {
constexpr float pixel = 55.43f / 1920;  // size of a picture's pixel in world units
constexpr Vec3 pixels = {pixel, pixel, 1};

// ---- the slingshot and its ball ----

SlingShot& AddSlingShot(GameObject& base) {
  SlingShot& sling = base.AddChild("Slingshot").Add<SlingShot>();
  GameObject& fork = sling.Object().AddChild("Fork");
  fork.AddChild("Picture", {.scale = pixels}).Add<Cutout>().SetSprite("sprites/moulded/sling", {512, 800}, {256, 868});
  GameObject& pouch = sling.Object().AddChild("Pouch");
  constexpr float nearer = 44.0f / 50;  // the pouch is in front of the ball
  GameObject& picture =
      pouch.AddChild("Picture", {.position = {0, 33 - 33 * nearer, -6}, .scale = {pixel * nearer, pixel * nearer, 1}});
  picture.Add<Cutout>().SetSprite("sprites/moulded/sling-pouch", {512, 800}, {256, 868});
  sling.fork = fork.Place();
  sling.pouch = pouch.Place();
  return sling;
}

Particles& AddParticles(GameObject& parent, const char* name, const ParticleStyle& style) {
  Particles& particles = parent.AddChild(name).Add<Particles>();
  particles.SetStyle(style);
  return particles;
}

BallInAttack& AddBall(GameObject& base) {
  GameObject& object = base.AddChild("Ball");
  BallInAttack& ball = object.Add<BallInAttack>();
  GameObject& body = object.AddChild("Body");
  ball.mesh = body;
  AnimatorStates states;
  states.Add("Base Layer.Idle", [](Animator& ball) { return StretchTo(ball.Place(), {1, 1, 1}, 0); });
  states.Add("Base Layer.SplashBallAttack", [](Animator& ball) {
    return Sequence()
        .Then(StretchTo(ball.Place(), {1.14f, 0.84f, 1.14f}, 0.08f))
        .Then(StretchTo(ball.Place(), {1, 1, 1}, 0.3f).Ease(Ease::OutElastic));
  });
  Animator& anim = body.Add<Animator>();
  anim.SetStates(states);
  ball.anim = anim;
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  const SkinData* const skin = skins ? skins->GetSkinData(0) : nullptr;  // the ball of the mode's tower
  if (skin && skin->meshSkinData.meshSkinPrefab) {
    constexpr float size = 1.0f / 6;
    GameObject& look = skin->meshSkinData.meshSkinPrefab.Copy(body.Place(), {.scale = {size, size, size}});
    if (const Ref<SkinVisual> visual = look.Get<SkinVisual>()) visual->SetGameMaterial(TowerBallMaterial());
  }
  const Color mango = Color::Hex("FFB21E"), cream = Color::Hex("FFF3D6");
  ball.psSplash = AddParticles(object, "Splash",
                               {.picture = "drop",
                                .colors = {mango, cream},
                                .size = 1.6f,
                                .speed = 18,
                                .spread = 180,
                                .gravity = 24,
                                .burst = 40});
  ball.psSplash->Place().SetLocalPosition({0, 0, -0.8f});  // in front of the shield on which the ball bursts
  ball.launched = AddParticles(object, "Trail",
                               {.picture = "dot",
                                .color = mango.WithAlpha(0.7f),
                                .endColor = mango.WithAlpha(0),
                                .size = 4,
                                .endSize = 0.5f,
                                .speed = 0.5f,
                                .lifetime = 0.35f,
                                .rate = 90,
                                .loops = true})
                      .Object();
  ball.speedUp = AddParticles(object, "Speed lines",
                              {.picture = "dot",
                               .color = Color::White,
                               .endColor = Color::White.WithAlpha(0),
                               .size = 0.5f,
                               .speed = 30,
                               .spread = 180,
                               .radius = 4,
                               .lifetime = 0.3f,
                               .rate = 60,
                               .streak = 0.06f,
                               .loops = true})
                     .Object();
  return ball;
}

GameObject& AddShield(GameObject& base) {
  GameObject& shield = base.AddChild("Shield", {.position = {0, 2, -3}});
  constexpr Vec2 size = {256, 256};
  GameObject& bubble = shield.AddChild("Bubble", {.scale = {0.115f, 0.115f, 1}});
  bubble.Add<Cutout>().SetSprite("sprites/dome", size, size * 0.5f);
  GameObject& sign = shield.AddChild("Sign", {.position = {0, 6, -0.2f}, .scale = {0.034f, 0.034f, 1}});
  sign.Add<Cutout>().SetSprite("icons/shield", size, size * 0.5f);
  AnimatorStates states;
  states.Add("Base Layer.Init", [](Animator& shield) { return SpringUp(shield.Place(), 0.35f, 0.5f); });
  states.Add("Base Layer.Continue", [](Animator& shield) {  // the ball bursts on the shield
    return Sequence().Then(StretchTo(shield.Place(), {1, 1, 1}, 0)).Then(shield.Place().ScaleTo(1.15f, 0.3f).Punch(8));
  });
  shield.Add<Animator>().SetStates(states);
  return shield;
}

// Clouds round the lower edge of the island, and two above it.
void AddClouds(GameObject& place) {
  struct Cloud {
    Vec3 at;  // position in pixels of a screen 1080 wide, relative to the island's middle
    float size;
  };
  for (const Cloud& cloud : {Cloud{{-430, -265, -2}, 2.3f},
                             {{420, -245, -2}, 2.5f},
                             {{-30, -395, -2}, 2.7f},
                             {{-505, 140, 3}, 1.1f},
                             {{520, 330, 3}, 1.1f}}) {
    const float size = cloud.size;
    GameObject& object = place.AddChild(
        "Cloud", {.position = {cloud.at.x * pixel, cloud.at.y * pixel, cloud.at.z}, .scale = {size, size, size}});
    Renderer& look = object.Add<Renderer>();
    look.SetMesh(CloudMesh());
    look.SetMaterial(Material::Named("cloud"));
    const Vec3 from = object.Place().LocalPosition(), to = from + Vec3{cloud.at.x > 0 ? -0.8f : 0.8f, 0, 0};
    object.Place().MoveTo(to, 3 + size).Ease(Ease::InOutSine).BackAndForth(Tween::Forever).Play(&look);
  }
}

// ---- templates ----

void BuildDiorama(GameObject& object) {
  Diorama& island = object.Add<Diorama>();
  island.wobble = 0.12f;
  GameObject& ground = object.AddChild("Ground", {.scale = pixels});
  island.ground = ground.Add<Cutout>();
  for (int i = 0; i < 5; ++i) {
    island.plots.emplace_back(ground.AddChild("Plot").Add<Cutout>());
    island.itemContainers.emplace_back(ground.AddChild("Building").Add<Cutout>());
    GameObject& target = ground.AddChild("Target");
    target.Add<GSUIWorldTag>().tag = "building" + std::to_string(i);
    island.targets.emplace_back(target.Place());
  }
}

void BuildDust(GameObject& object) {
  AddParticles(object, "Dust",
               {.picture = "smoke0",
                .color = Color::White,
                .endColor = Color::White.WithAlpha(0),
                .size = 1.5f,
                .endSize = 4,
                .speed = 7,
                .spread = 180,
                .radius = 1.5f,
                .lifetime = 0.7f,
                .burst = 16});
  AddParticles(object, "Stars",
               {.picture = "star",
                .color = Color::Hex("FFE58C"),
                .size = 1.5f,
                .speed = 14,
                .spread = 180,
                .radius = 1,
                .gravity = 14,
                .lifetime = 0.8f,
                .burst = 12});
}

// A flash, followed by stones and smoke.
void BuildHit(GameObject& object) {
  const Color flash = Color::Hex("FFF1B8"), smoke = Color::Hex("F4EEFF"), stone = Color::Hex("B9AEDD");
  AddParticles(object, "Smoke",
               {.picture = "smoke1",
                .endColor = stone.WithAlpha(0),
                .colors = {smoke, smoke, stone},
                .size = 4,
                .endSize = 8,
                .speed = 13,
                .spread = 180,
                .radius = 1,
                .gravity = -4,
                .lifetime = 0.9f,
                .burst = 18});
  AddParticles(object, "Stones",
               {.picture = "disc",
                .endColor = stone.WithAlpha(0),
                .colors = {stone, Color::Hex("F4EEFF"), Color::Hex("FF5D7E"), Color::Hex("C97B43")},
                .size = 1.5f,
                .endSize = 0.8f,
                .speed = 30,
                .spread = 180,
                .radius = 1.5f,
                .gravity = 60,
                .lifetime = 0.7f,
                .burst = 26});
  AddParticles(object, "Ring",
               {.picture = "ring",
                .color = Color::White,
                .endColor = flash.WithAlpha(0),
                .size = 4,
                .endSize = 26,
                .speed = 0,
                .lifetime = 0.4f,
                .burst = 1,
                .turns = false});
  AddParticles(object, "Flash",
               {.picture = "glow",
                .color = flash,
                .endColor = flash.WithAlpha(0),
                .size = 26,
                .endSize = 12,
                .speed = 0,
                .lifetime = 0.3f,
                .burst = 2,
                .shines = true,
                .turns = false});
}

void BuildDamage(GameObject& object) {
  const Color smoke = Color::Hex("7E72AC");
  Particles& column = AddParticles(object, "Smoke",
                                   {.picture = "smoke1",
                                    .color = smoke.WithAlpha(0.85f),
                                    .endColor = smoke.WithAlpha(0),
                                    .size = 2.2f,
                                    .endSize = 5,
                                    .speed = 5,
                                    .spread = 14,
                                    .radius = 0.4f,
                                    .lifetime = 1.8f,
                                    .rate = 6,
                                    .loops = true});
  column.Place().SetLocalPosition({0, 2, -0.05f});
  column.Place().SetLocalRotation(Rotation::Euler(-90, 0, 0));  // rises
  constexpr Vec2 size = {256, 256};
  for (const float x : {-1.0f, 0.9f}) {
    GameObject& flame = object.AddChild("Flame", {.position = {x, 0.3f, 0}, .scale = {0.0075f, 0.0075f, 1}});
    flame.Add<Cutout>().SetSprite("icons/fire", size, size * 0.5f);
  }
}

void BuildCallout(GameObject& object) {
  AttackerCalloutFrame& frame = object.Add<AttackerCalloutFrame>();
  GameObject& face = object.AddChild("Face", {.scale = {0.03f, 0.03f, 1}});
  frame.playerSpriteRenderer = face.Add<Cutout>();
  Renderer& look = face.Add<Renderer>();
  look.SetMaterial(Material::Named("cutout"));
  look.overrides.SetNumber("_Frame", 0.08f);
  look.overrides.SetColor("_FrameColor", Color::Hex("FF5D7E"));
  look.overrides.SetColor("_GroundColor", Color::Hex("8AD6FC"));
}
}  // namespace

// Keeps its object at the lower edge of tall screens.
class AtLowerEdge : public Component {
  void OnFrame() override {
    const Vec2 screen = Device::ScreenSize();
    if (screen == screen_ || screen.x <= 0) return;
    screen_ = screen;
    const float more = std::max(1080 * screen.y / screen.x - 1920, 0.0f);
    constexpr float lower = 2;  // below the normal place of the slingshot
    Place().SetLocalPosition({0, -lower - more / 2 * pixel, 0});
  }
  Vec2 screen_;
};

VortelBase& AddIsland(Scene& scene, GameCamera& camera) {
  GameObject& object = scene.AddObject("Base", {.position = {GameCamera::BaseX, 0, 0}});
  VortelBase& base = object.Add<VortelBase>();
  base.dioramaContainer = object.AddChild("Island").Add<IslandPlace>();
  AddClouds(base.dioramaContainer->Object());
  base.dioramaPrefab = Template::Named("Diorama");
  base.vfxBuild = Template::Named("Building dust");
  base.vfxDamaged = Template::Named("Building damage");
  base.vfxHit = Template::Named("Building hit");
  base.attackerCalloutPrefab = Template::Named("Attacker");
  GameObject& shot = object.AddChild("Shot");
  shot.Add<AtLowerEdge>();
  base.slingShot = AddSlingShot(shot);
  base.ball = AddBall(shot);
  base.shield = AddShield(object).Get<Animator>();
  base.camera = camera;
  object.Add<BaseEventHandler>().vortelBase = base;
  return base;
}

void AddIslandTemplates(Templates& list) {
  list.Add("Diorama", BuildDiorama);
  list.Add("Building dust", BuildDust);
  list.Add("Building hit", BuildHit);
  list.Add("Building damage", BuildDamage);
  list.Add("Attacker", BuildCallout);
}

}  // namespace scenes
