/*
 * Builds everything a round on the tower needs and connects the components by reference. AddRun
 * creates the ball before the camera and the colours, since both take it, and gathers ball, tower,
 * camera and input in one run component, which it returns. AddRunTemplates registers the disks and
 * the collectables, whose names AddTower uses to fill its generator, and two states through which
 * a round can be queried by name. The materials are shared state: each is copied once from a named
 * one and kept in a function's static, so the components that ask for it get the same instance.
 */
#include "scenes/island/rounds/RoundScene.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/States.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/island/rounds/CollectibleItem.h"
#include "game/island/rounds/GameCamera.h"
#include "game/island/rounds/InputControl.h"
#include "game/island/rounds/Player.h"
#include "game/island/rounds/Tower.h"
#include "game/island/rounds/TowerAutoPlayer.h"
#include "game/island/rounds/TowerColours.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "game/levels/rings/Tags.h"
#include "game/run/effects/PlayerRotateSound.h"
#include "scenes/island/IslandTemplates.h"
#include "scenes/island/rounds/Disks.h"
#include "scenes/island/rounds/StickerObjects.h"
#include "scenes/run/Ball.h"
#include "scenes/run/Colours.h"
#include "scenes/run/RunTemplates.h"
#include "scenes/run/ball/BallLooks.h"

namespace scenes {
using namespace game;

// The copy is made on the first call, and later calls return that same material. The player and
// the run both get it from here, so neither may make a copy of its own.
Material& TowerBallMaterial() {
  static Material& material = Material::Named("ball").Copy("tower ball");
  return material;
}

namespace {
// The mode has colours of its own, separate from those of levels.
Material& SkyMaterial() {
  static Material& material = Material::Named("sky").Copy("tower sky");
  return material;
}
Material& TrunkMaterial() {
  static Material& material = Material::Named("trunk").Copy("tower trunk");
  return material;
}
// A second copy of "ball", separate from TowerBallMaterial: the player gets this one in playerMats
// and the other one as playerRef, while TowerColours gets only this one.
Material& BallColours() {
  static Material& material = Material::Named("ball").Copy("tower ball's colours");
  return material;
}
// Shared by the disk generator and the run, which both get this instance.
Material& BrokenMaterial() {
  static Material& material = Material::Named("ring").Copy("broken disk");
  return material;
}

Player& AddPlayer(Scene& scene) {
  GameObject& object = scene.AddObject("Ball", {.position = {0.3688307f, 25, -8.6f}});
  object.SetTag(tags::Player);
  Body& body = object.Add<Body>();
  body.SetMovesSideways(false);
  // The offset puts the lowest point of the foot level with that of the ball, whatever the two
  // radii are. With a ball of 1 and a foot of 0.4, the foot's centre is at -0.6 and its lowest
  // point at -0.6 - 0.4 = -1. Changing the offset alone would make the ball hover or sink in.
  SphereCollider& foot = object.AddChild("Foot", {.position = {0, footRadius - ballRadius, 0}}).Add<SphereCollider>();
  foot.SetRadius(footRadius);
  const BallLook look = AddBallLook(object);
  // The flame starts hidden. The player gets it as psGlow below.
  look.flame->Object().SetActive(false);

  Player& ball = object.Add<Player>();
  ball.rigidBody = body;
  ball.foot = foot;
  ball.skinRoot = look.skin;
  ball.anim = look.body;
  ball.psSplash = look.drops;
  ball.psShieldBreak = look.shieldBreak;
  ball.extraSplash = look.smash;
  ball.extraSplashDeath = look.death;
  ball.psGlow = look.flame;
  ball.psBurn = look.embers;
  ball.psBurn1 = look.smoke;
  ball.trail = look.trail;
  ball.squashStretch.root = look.squash;
  ball.playerRef = TowerBallMaterial();
  ball.playerMats = {BallColours()};
  ball.playerRefSuper = FeverColours();
  return ball;
}

Tower& AddTower(Scene& scene) {
  GameObject& object = scene.AddObject("Tower");
  Tower& tower = object.Add<Tower>();
  Renderer& trunk = object.AddChild("Trunk", {.scale = {4.95f, 1800, 4.95f}}).Add<Renderer>();
  trunk.SetMesh(Mesh::Named("column"));
  trunk.SetMaterial(TrunkMaterial());

  ChunkGenerator& disks = object.AddChild("Disks").Add<ChunkGenerator>();
  disks.pools = DiskPools();
  disks.obstacleMaterial = ObstacleMaterial();
  disks.diskBreakMaterial = BrokenMaterial();
  disks.collectibleContainer = object.AddChild("Collectibles").Place();
  const Template coin = Template::Named("Tower coin");
  // Each entry counts once, so an even pick from the list gives a single coin three times out of
  // four.
  disks.collectiblePrefabs = {coin, coin, coin, Template::Named("Tower coins")};
  // Equal radii leave one possible distance from the trunk. It has to agree with the z of -8.6 at
  // which AddPlayer places the ball, or the ball would pass beside the collectables.
  disks.innerRadius = disks.outerRadius = 8.6f;  // distance of the ball's path
  disks.decalPrefab = Template::Named("Splat");
  tower.chunkGenerator = disks;
  return tower;
}

// Needs the finished ball, because the camera follows its object as the target.
GameCamera& AddCamera(Scene& scene, Player& ball) {
  GameObject& object =
      scene.AddObject("Main Camera", {.position = {0, 35.4f, -50}, .rotation = Rotation::Euler(33, 0, 0)});
  object.Add<Camera>();
  object.AddChild("Sky").Add<Renderer>().SetMaterial(SkyMaterial());
  AddDrift(object, "Motes", "dot", 0.7f);
  GameCamera& camera = object.Add<GameCamera>();
  camera.target = ball.Object();
  camera.fieldOfView = 58;
  camera.fieldOfViewAtTop = 66;
  return camera;
}

// Hands over the same sky and trunk materials that AddCamera and AddTower gave to their renderers,
// so that colours set here can show on those objects. A material copied at this point would be
// tied to nothing visible.
void AddColours(GameObject& object, Player& ball) {
  TowerColours& colours = object.Add<TowerColours>();
  colours.themes = Themes();
  colours.sky = SkyMaterial();
  colours.trunk = TrunkMaterial();
  colours.disk = DiskMaterial();
  colours.ball = BallColours();
  colours.player = ball;
}

// ---- collectables ----

constexpr float pictureSize = 1.4f;

// Faces the camera, and disappears when the ball can no longer reach it.
class PickUpPicture : public Component {
  void OnLateFrame() override {
    const Ref<Camera> camera = Camera::Main();
    // Without a main camera the picture keeps its last size and rotation.
    if (!camera) return;
    constexpr float lastReach = -6, fading = 2;  // relative to the camera's height
    // Measures how far the picture is above the height 6 units below the camera. With the camera
    // at 35, a picture at 29 or lower has its full size, one at 30 gets 1 - 1 / 2 = half of it,
    // and one at 31 or higher is scaled to zero. The clamp keeps the size from growing further
    // below or turning negative above.
    const float above = Place().Position().y - camera->Place().Position().y - lastReach;
    Place().SetScale(pictureSize * std::clamp(1 - above / fading, 0.0f, 1.0f));
    Place().SetRotation(camera->Place().Rotation());
  }
  // Runs after the camera has moved, so that height and rotation are read from the current frame
  // and the picture doesn't lag behind.
  int LateOrder() const override { return LateMove::AfterCamera; }
};

// The stored function keeps only the pointer to the picture's name, not its text, so callers must
// pass a string that outlives the list, such as a literal.
void AddCollectible(Templates& list, const char* name, CollectibleItem::CollectibleType type, const char* picture) {
  list.Add(name, [type, picture](GameObject& object) {  // the tower scales the object by three
    object.SetTag("Collectible");
    object.SetLayer(Layer::Collectable);
    object.Add<CollectibleItem>().collectibleType = type;
    SphereCollider& reach = object.Add<SphereCollider>();
    reach.SetRadius(0.8f);
    // A trigger reports the contact without pushing the ball off its path.
    reach.SetTrigger(true);
    // The picture is a child because PickUpPicture rescales and turns its object every frame. On
    // the object itself, that would change the collider too.
    GameObject& sticker = object.AddChild("Picture");
    AddSticker(sticker, picture);
    sticker.Add<PickUpPicture>();
  });
}
}  // namespace

VortelMasterCore& AddRun(Scene& scene) {
  scene.AddObject("Sun", {.rotation = Rotation::Euler(53, 40, 0)}).Add<Light>().SetColor(Color::Hex("FFF8F0"));
  AddDebris(scene);
  Player& ball = AddPlayer(scene);
  GameObject& object = scene.AddObject("Run");
  VortelMasterCore& run = object.Add<VortelMasterCore>();
  run.player = ball;
  run.tower = AddTower(scene);
  run.camera = AddCamera(scene, ball);
  run.mcMat = TowerBallMaterial();
  run.brokenMat = BrokenMaterial();
  run.ballRadius = ballRadius;
  run.secondsOnSkillDisk = 0.8f;
  run.feelsContacts = true;
  InputControl& input = object.Add<InputControl>();
  input.rotateSpeed = 360;    // the same speed as in the levels
  input.maxRotSpeed = 10000;  // high enough to follow every finger
  input.leavesButtons = true;
  run.inputControl = input;
  // The function holds a reference to the input component. Both components belong to the same
  // object and go with it, so the input must not be removed alone while the sound remains.
  object.Add<PlayerRotateSound>().drag = [&input] { return input.TakeLastDrag(); };
  object.Add<TowerAutoPlayer>();
  AddColours(object, ball);
  return run;
}

// The states look up their component at each query instead of keeping a reference. They can
// therefore be registered before a scene exists, and they give 0 when there is no run or tower.
void AddRunTemplates(Templates& list) {
  States::Add("tower.running", [] {  // 1 during a round
    const Ref<VortelMasterCore> run = First<VortelMasterCore>();
    // The && binds before the ?:, so a missing run and a run that is not running both give 0.
    return run && run->IsRunning() ? 1 : 0;
  });
  States::Add("tower.progress", [] {  // how far the ball is in its chunk, 0 to 1
    const Ref<Tower> tower = First<Tower>();
    return tower ? tower->GetCurrentDiskDragValue() : 0.0f;
  });
  using enum CollectibleItem::CollectibleType;
  AddDiskTemplates(list);
  AddRewardDisks(list);
  // These two names must match the ones AddTower puts into collectiblePrefabs.
  AddCollectible(list, "Tower coin", COIN, "icons/cash");
  AddCollectible(list, "Tower coins", COINS, "icons/cash2");
}

}  // namespace scenes
