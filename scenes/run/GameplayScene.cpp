// The gameplay scene: tower, ball, camera, light and managers.
#include "base/Routine.h"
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
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/PoolManager.h"
#include "game/home/tabs/LegacyUIOpener.h"
#include "game/run/ball/mc.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/controls/TouchToStart.h"
#include "game/run/effects/PlayerRotateSound.h"
#include "game/run/finish/LevelCelebrationController.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/FTUEManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/LegacyUIModifier.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "game/run/obstacles/PlatformBounceController.h"
#include "game/run/tower/AutoPlayer.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/ClassicBackgroundParticles.h"
#include "game/run/tower/GameBackgroundABHandler.h"
#include "game/run/tower/HighAngleCameraManager.h"
#include "game/run/tower/MainCamera.h"
#include "game/run/tower/TowerLight.h"
#include "game/run/tower/colorSchemen.h"
#include "scenes/home/ballshop/BallShopTemplates.h"
#include "scenes/home/races/RaceTemplates.h"
#include "scenes/levels/Levels.h"
#include "scenes/run/Ball.h"
#include "scenes/run/Colours.h"
#include "scenes/run/PickUps.h"
#include "scenes/run/Rings.h"
#include "scenes/run/RunTemplates.h"
#include "scenes/run/Segments.h"
#include "scenes/run/boosters/BoosterTemplates.h"
#include "scenes/run/finish/FinishTemplates.h"
#include "scenes/run/hud/HudTemplates.h"
#include "scenes/run/lettersandwords/LetterTemplates.h"
#include "scenes/run/missions/MissionTemplates.h"

namespace scenes {
using namespace game;

namespace {
GameObject& AddManagers(Scene& scene) {
  GameObject& managers = scene.AddObject("Managers");
  managers.Add<GameManager>();
  managers.Add<FSMManager>();
  managers.Add<LegacyUIModifier>();
  managers.Add<LegacyUIOpener>();
  managers.Add<FTUEManager>();
  AddLevelEnd(managers);
  AddMissionManagers(managers);
  AddBoosterManagers(managers);
  managers.Add<PoolManager>();
  const Template splat = Template::Named("Splat");
  managers.Add<PoolGenerator>().poolingObjects = {{"Splash", 0, splat}, {"NewSplash", 12, splat}};
  managers.Add<PlatformBounceController>().blinksAtDeath = true;
  managers.Add<TouchToStart>();
  AutoPlayer& player = managers.Add<AutoPlayer>();
  player.castRadius = 1;
  player.isCareful = true;
  AddDebris(scene);
  managers.Add<TowerLight>().ballRadius = ballRadius;
  return managers;
}

}  // namespace

Particles& AddDrift(GameObject& camera, const char* name, const char* picture, float size) {
  Particles& drift = camera.AddChild(name, {.position = {0, -12, 62}}).Add<Particles>();
  drift.SetStyle({.picture = picture,
                  .color = Color::White.WithAlpha(0.6f),
                  .endColor = Color::White.WithAlpha(0),
                  .size = size / 3,
                  .endSize = size,
                  .speed = 2,
                  .spread = 180,
                  .radius = 24,
                  .lifetime = 2.4f,
                  .rate = 14,
                  .loops = true});
  return drift;
}

namespace {

Light& AddSun(Scene& scene) {
  Light& sun = scene.AddObject("Sun", {.rotation = Rotation::Euler(53, 40, 0)}).Add<Light>();
  sun.SetColor(Color::Hex("FFF8F0"));
  return sun;
}

// The night sky is the same in each level.
Material& NightSky() {
  static Material& sky = Material::Named("sky").Copy("night sky");
  sky.SetColor("_TopColor", Color::Hex("10164E"));
  sky.SetColor("_BottomColor", Color::Hex("5C7BFF"));
  return sky;
}
GameObject& AddSky(GameObject& camera, const char* name, Material& material) {
  GameObject& sky = camera.AddChild(name);
  sky.Add<Renderer>().SetMaterial(material);
  return sky;
}

void AddCamera(Scene& scene, Light& sun) {
  GameObject& rig = scene.AddObject("Camera rig", {.position = {0, 39, -50}, .rotation = Rotation::Euler(33, 0, 0)});
  GameObject& camera = rig.AddChild("Main Camera");
  camera.Add<Camera>().SetFieldOfView(58);
  GameBackgroundABHandler& background = camera.Add<GameBackgroundABHandler>();
  background.backgrounds = {AddSky(camera, "Night", NightSky()), AddSky(camera, "Sky", Material::Named("sky"))};
  background.snowParticles = AddDrift(camera, "Motes", "dot", 0.7f);
  background.snowParticles->Object().Add<ClassicBackgroundParticles>();
  background.starsParticles = AddDrift(camera, "Stars", "star", 1.1f);
  scene.AddObject("Camera angle").Add<HighAngleCameraManager>().mainCameraObject = camera;

  MainCamera& view = rig.Add<MainCamera>();
  view.tallest = 1.98f;
  view.dirLight = sun.Object();
  view.reviveOffset = {0, 20, 0};  // the same offset as that of the ball
}

Base& AddTower(Scene& scene, Light& sun) {
  GameObject& object = scene.AddObject("Tower");
  Base& tower = object.Add<Base>();
  tower.config = &RingBands();
  tower.trunkBelow = 110;
  object.Add<LevelCelebrationController>().celebrationEffect = Template::Named("Celebration");

  GameObject& trunk = object.AddChild("Trunk", {.scale = {9.9f, 900, 9.9f}});
  Renderer& look = trunk.AddChild("Cylinder", {.scale = {0.5f, 2, 0.5f}}).Add<Renderer>();
  look.SetMesh(Mesh::Named("column"));
  look.SetMaterial(Material::Named("trunk"));
  tower.mainBranch = trunk;
  tower.defaultBranchGraphic = trunk;
  tower.trunkTransparentMaterial = Material::Named("trunk fading");

  const Pose top = {.position = {0, restingHeight - ballRadius - ringThickness / 2, 0}};
  tower.platforms = {Template::Named("Start platform").Copy(object.Place(), top)};
  object.AddChild("Drag").Add<PlayerController>().sunLight = sun;
  return tower;
}

Routine BuildGameplay(Scene& scene) {
  co_await ReadLevels();
  GameObject& managers = AddManagers(scene);
  ThemeManager& themes = AddLevelManagers(scene);
  Light& sun = AddSun(scene);
  AddCamera(scene, sun);
  Base& tower = AddTower(scene, sun);
  AddEndlessMode(scene, tower);
  co_await Breathe();

  colorSchemen& colours = AddColours(scene);
  colours.dLight = sun;
  mc& ball = AddBall(scene);
  ball.colorSchemen = colours;
  ball.Get<PlayerRotateSound>()->playerController = tower.Object().FindBelow<PlayerController>();
  GameObject& hud = scene.AddObject("HUD");
  AddRunHud(hud, colours);
  AddRaceInLevels(scene, hud);
  AddCoinPickup(hud, ball.Place());
  AddCollections(scene, hud);
  AddQuestBar(hud.Get<UI>()->belowSettings->Area());
  AddSkinShop(scene, hud, ball);
  AddLevelRibbons(hud, themes);
  AddBoosterHud(managers, hud.Get<Canvas>()->SafeArea());
  AddMissionHud(scene, managers, *hud.Get<GameplayHudController>());
}
}  // namespace

void AddGameplay(Scenes& list, Templates& templates) {
  AddSegmentTemplates(templates);
  AddRingTemplates(templates);
  AddSpecialRings(templates);
  AddPickUpTemplates(templates);
  AddLevelTemplates(templates);
  AddHudTemplates(templates);
  AddRunStates();
  list.Add("MainScene", BuildGameplay);
}

}  // namespace scenes
