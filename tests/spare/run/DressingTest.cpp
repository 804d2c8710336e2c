/*
 * Runs small visual and interface components in a test scene and checks what they leave behind:
 * shadows, ring graphics, splats, sky, clouds, frame rate records, buttons, animation messages and
 * switches. The tests share the fixture of the ball tests, whose Run lets game time pass between a
 * change and its check. Several tests replace ImprovedGraphicsConfig halfway through, to compare a
 * component with its effects on and off. Components that read their settings on activation are
 * filled while their object is still inactive.
 */
#include "base/Log.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/PoolManager.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/hud/UI.h"
#include "game/run/obstacles/SwitchColorLerp.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/ThemeManager.h"
#include "spare/run/AnimationFunctions.h"
#include "spare/run/CloudParallax.h"
#include "spare/run/FpsController.h"
#include "spare/run/ImprovedGraphicsPlatformController.h"
#include "spare/run/MainCameraFakeSkyboxSizer.h"
#include "spare/run/MainMenuShadow.h"
#include "spare/run/PlayerBlobShadow.h"
#include "spare/run/PlayerDecalAnimator.h"
#include "spare/run/SettingToggleButton.h"
#include "spare/run/SwitchTrigger.h"
#include "tests/game/run/ball/BallTest.h"

namespace game {
namespace {
using testing::ElementsAre;
using DressingTest = BallTest;

TEST_F(DressingTest, ShadowsScaleWithTheDistanceToTheGround) {
  Mesh& floor = Mesh::Create("floor");
  // One triangle at height 0 that surrounds the origin, with its normals pointing up, so a ray
  // cast straight down from the ball can meet it.
  floor.vertices = {{{-9, 0, -9}, Vec3::Up, {}, {}}, {{0, 0, 9}, Vec3::Up, {}, {}}, {{9, 0, -9}, Vec3::Up, {}, {}}};
  floor.parts = {{0, 1, 2}};
  AddObject("Floor").Add<MeshCollider>().SetMesh(floor);
  GameObject& ball = AddObject("Ball", {.position = {0, 1.5f, 0}});
  PlayerBlobShadow& shadow = ball.Add<PlayerBlobShadow>();
  const Ref<Renderer> picture = AddObject("Projector").Add<Renderer>();
  shadow.projector = picture->Place();
  Run(0.02);
  EXPECT_NEAR(shadow.projector->Scale().x, 0.5f, 0.001);
  EXPECT_NEAR(shadow.projector->Position().y, 0, 0.001) << "the shadow must lie on the floor";
  // The floor is still below the ball, but 9 units away. That is too far to count as ground, so
  // this also covers the limit of the search.
  ball.Place().SetPosition({0, 9, 0});
  Run(0.02);
  EXPECT_EQ(shadow.projector->Scale().x, 1) << "without ground, the shadow must keep its full size";
  EXPECT_FALSE(picture->IsEnabled()) << "without ground, the shadow must be hidden";
  ball.Place().SetPosition({0, 1, 0});
  Run(0.02);
  EXPECT_TRUE(picture->IsEnabled());
  ball.Place().SetPosition({0, 9, 0});

  MainMenuShadow& spot = AddObject("Spot", {.position = {0, -1, 0}}).Add<MainMenuShadow>();
  spot.target = ball.Place();
  spot.min = 1;
  spot.max = 2;
  Run(0.02);
  // The ball is 9 - (-1) = 10 above the spot. The expected scale of 3 is greater than max, so max
  // is not an upper limit for the scale.
  EXPECT_NEAR(spot.Place().Scale().x, 3, 0.001);
}

TEST_F(DressingTest, ARingShowsImprovedOrPlainGraphics) {
  GameObject &ring = AddObject("Ring"), &improved = AddObject("Improved"), &plain = AddObject("Plain");
  ring.SetActive(false);
  const Ref<Renderer> look = plain.Add<Renderer>();
  auto& looks = ring.Add<ImprovedGraphicsPlatformController>();
  // Each list begins with a null entry, which must be passed over without losing the valid entry
  // behind it.
  looks.improvedGraphicObjects = {nullptr, improved};
  looks.baseGraphicRenderers = {nullptr, look};
  const LogCapture log;
  ring.SetActive(true);
  EXPECT_TRUE(improved.IsActive());
  EXPECT_FALSE(plain.IsActive() || look->IsEnabled());
  // The null entries are already there on the first activation, yet no message is expected before
  // the improved graphics are turned off.
  EXPECT_FALSE(log.Has("[ImprovedGraphics]"));

  const ConfigOverride off(ImprovedGraphicsConfig{.IsEnabled = false});
  // The choice between the two looks is made on activation, so the ring is switched off and on to
  // make it read the changed config.
  ring.SetActive(false);
  ring.SetActive(true);
  EXPECT_FALSE(improved.IsActive());
  EXPECT_TRUE(plain.IsActive() && look->IsEnabled());
  EXPECT_TRUE(log.Has("'Ring' has a missing improved graphic reference; skipping it"));
  EXPECT_TRUE(log.Has("'Ring' has a missing base renderer reference; skipping it"));
}

TEST_F(DressingTest, ASplatFadesEachTimeItIsUsed) {
  Templates().Add("Fading splat", [](GameObject& object) {
    Renderer& look = object.Add<Renderer>();
    look.overrides.SetNumber("_Transparency", 0.4f);
    object.Add<PlayerDecalAnimator>().renderer = look;
  });
  const std::string id = Constants::ABTests::Splash::c_SPLASH_ID();
  PoolManager& pools = AddObject("Pools").Add<PoolManager>();
  pools.CreatePool(id, Template::Named("Fading splat"), 1, true);
  // A second passes before the first use. If the fade ran while the splat was waiting in the pool,
  // it would be over by now, and the opacity check below would fail.
  Run(1);
  // The second round needs the fade to begin at 0.4 again, not at the value where the first one
  // ended. After 0.1 s the opacity must be between 0.2 and 0.4, and after 0.6 s the splat must
  // have switched itself off.
  for (int use = 0; use < 2; ++use) {
    const Ref<GameObject> splat = pools.GetInstance(id);
    Run(0.1);
    const float opacity = splat->Get<Renderer>()->overrides.Number("_Transparency");
    EXPECT_TRUE(opacity > 0.2f && opacity < 0.4f) << use << ": " << opacity;
    Run(0.5);
    EXPECT_FALSE(splat->IsActive()) << use;
  }

  const ConfigOverride off(ImprovedGraphicsConfig{.IsEnabled = false});
  GameObject& lasting = Template::Named("Fading splat").Copy(nullptr);
  // One second is longer than the 0.6 s in which the splats above disappeared, so a fade would be
  // visible here.
  Run(1);
  EXPECT_TRUE(lasting.IsActive());
  EXPECT_EQ(lasting.Get<Renderer>()->overrides.Number("_Transparency"), 0.4f);
}

TEST_F(DressingTest, TheSkyFillsThePicture) {
  // The camera is 50 in front of the sky. With a field of view of 90 degrees the visible height
  // there is 2 * 50 * tan(45°) = 100, and the width is that height times the aspect ratio of the
  // screen.
  AddObject("Camera", {.position = {0, 5, -10}}).Add<Camera>().SetFieldOfView(90);
  // The sky is turned by 90 degrees around x, so its local z axis is vertical. That is why the
  // height is checked in Scale().z. The wrong x and y must be replaced by those of the camera,
  // while z = 40 is kept.
  GameObject& sky = AddObject("Sky", {.position = {3, 0, 40}, .rotation = Rotation::Euler(-90, 0, 0)});
  sky.Add<MainCameraFakeSkyboxSizer>().sizeOffset = 0;
  Run(0.02);
  const Vec2 screen = Device::ScreenSize();
  EXPECT_NEAR((sky.Place().Position() - Vec3{0, 5, 40}).Length(), 0, 0.01);
  EXPECT_NEAR(sky.Place().Scale().z, 100, 0.01);
  EXPECT_NEAR(sky.Place().Scale().x, 100 * screen.x / screen.y, 0.01);
}

TEST_F(DressingTest, CloudsRiseAsTheCameraFalls) {
  GameObject& camera = AddObject("Camera");
  camera.Add<Camera>();
  const Ref<GameObject> clouds = camera.AddChild("Clouds", {.position = {0, 5, 9}});
  clouds->Add<CloudParallax>();
  // The expected rise is the negative camera height, wrapped into a range of 100: 30 stays 30, 130
  // becomes 130 - 100 = 30, and -60 becomes -60 + 100 = 40. The clouds are a child of the camera,
  // so their local height is compared.
  for (const auto& [height, risen] : {std::pair(0, 0), {-30, 30}, {-130, 30}, {60, 40}}) {
    camera.Place().SetPosition({0, static_cast<float>(height), 0});
    Run(0.01);
    EXPECT_NEAR(clouds->Place().LocalPosition().y, 5 + risen, 0.001) << height;
  }
  const ConfigOverride off(ImprovedGraphicsConfig{.CloudsEnabled = false});
  const Ref<GameObject> unwanted = camera.AddChild("Clouds");
  // The component must remove its object as soon as it is added. The Ref shows this by becoming
  // empty, where a plain reference would dangle.
  unwanted->Add<CloudParallax>();
  EXPECT_FALSE(unwanted);
  EXPECT_TRUE(clouds) << "clouds that already exist must stay";
}

TEST_F(DressingTest, TheFrameRateOfADeviceIsRemembered) {
  const LogCapture log;
  FpsController& fps = AddObject("Frames").Add<FpsController>();
  std::vector<bool> changes;
  fps.Change.Add(&fps, [&](bool adequate) { changes.push_back(adequate); });
  // Plays one whole session of ten equal frames and then applies its result. A frame of 0.01 s
  // stands for 100 frames per second.
  const auto play = [&](double frame) {
    fps.OnSessionStart();
    for (int i = 0; i < 10; ++i) Loop::RunFrame(frame);
    fps.OnSessionEnd();
    fps.ApplyPendingChanges();
  };
  play(0.025);
  EXPECT_FALSE(fps.IsFpsAdequate()) << "40 frames per second must not change the result";
  play(0.01);
  // A second good session with the same result must not raise Change again, so the list below
  // holds a single true.
  play(0.01);
  EXPECT_EQ(Preferences::GetInt("FpsController_qualityLevel"), 1);
  // At a time scale of 0.2, a frame of 0.05 s advances the game by only 0.01 s. Measured in game
  // time this would look like 100 frames per second, but in real time it is 20, so the result must
  // fall to false.
  Clock::SetTimeScale(0.2f);
  play(0.05);
  Clock::SetTimeScale(1);
  EXPECT_THAT(changes, ElementsAre(true, false)) << "slow motion must not count as a high frame rate";
  EXPECT_TRUE(log.Has("FPS status changed to: IsFpsAdequate = True"));

  // With no frames there is nothing to average, so this covers a division by zero.
  fps.OnSessionStart();
  fps.OnSessionEnd();
  EXPECT_TRUE(log.Has("End recording FPS session; result: 0 FPS, -1"))
      << "a session without frames must not change the result";
}

TEST_F(DressingTest, AButtonTogglesHaptics) {
  GameObject& object = AddObject("Canvas");
  Rect& area = object.Add<Canvas>().Area().AddChild<Rect>("Haptics", Layout::Fill());
  Button& button = area.Object().Add<Button>();
  area.Object().Add<ToggleHapticsButton>();
  const bool before = TapticManager::HapticsEnabled();
  button.Clicked.Raise();
  EXPECT_NE(TapticManager::HapticsEnabled(), before);
  // The second click also restores the setting, which is shared beyond this test.
  button.Clicked.Raise();
  EXPECT_EQ(TapticManager::HapticsEnabled(), before);
}

class Listener : public Component, public AnimationMessageReceiver {
 public:
  std::vector<std::string> heard;
  bool fails = false;
  // The message is stored before the exception is thrown, so a failing listener still counts as
  // having heard it.
  void OnAnimationMessage(const std::string& message) override {
    heard.push_back(message);
    if (fails) throw std::runtime_error("no such sound");
  }
};

TEST_F(DressingTest, AnimationMessagesReachComponentsAbove) {
  GameObject& top = AddObject("Top");
  GameObject& moving = top.AddChild("Between").AddChild("Moving");
  Listener &first = top.Add<Listener>(), &second = top.Add<Listener>(), &own = moving.Add<Listener>(),
           &beside = top.AddChild("Beside").Add<Listener>();
  // The failing listener sits on the sending object itself. Its exception must neither leave the
  // call nor keep the message from the two listeners at the top.
  own.fails = true;
  AnimationFunctions& animation = moving.Add<AnimationFunctions>();
  animation.SendAnimationMessageUpwards("landed");
  for (const Listener* one : {&first, &second, &own}) EXPECT_THAT(one->heard, ElementsAre("landed"));
  EXPECT_TRUE(beside.heard.empty());
  animation.Deactivate();
  EXPECT_FALSE(moving.IsActive());
}

TEST_F(DressingTest, ASwitchWorksOnlyOnce) {
  ThemeManager& theme = AddObject("Theme").Add<ThemeManager>();
  theme.green = {0.2f, 0.8f, 0.4f, 1};
  theme.platformMat = Material::Named("danger");
  GameObject& lamp = AddObject("Lamp");
  Renderer& look = lamp.Add<Renderer>();
  look.SetMaterial(Material::Named("ring"));
  SwitchColorLerp& flashing = lamp.Add<SwitchColorLerp>();
  // Reads the green part of the colour that is shown at the moment, so it has to be called again
  // after each step.
  const auto shown = [&] { return look.SharedMaterial()->Color("_ColorMain").g; };
  float darkest = 1, lightest = 0;
  for (int i = 0; i < 20; ++i) {
    Run(0.05);
    darkest = std::min(darkest, shown());
    lightest = std::max(lightest, shown());
  }
  // The lamp swings between half of the theme's green, 0.4, and all of it, 0.8. Samples are taken
  // every 0.05 s and can miss the exact ends, hence the wide tolerance.
  EXPECT_NEAR(darkest, 0.4f, 0.05f);
  EXPECT_NEAR(lightest, 0.8f, 0.05f);

  GameObject& lever = AddObject("Switch");
  SwitchTrigger& trigger = lever.Add<SwitchTrigger>();
  trigger.colorSwitches = {flashing};
  trigger.handles = {AddObject("Handle").Place()};
  SphereCollider& volume = lever.Add<SphereCollider>();
  volume.SetRadius(3);
  volume.SetTrigger(true);
  AddBall([](mc& ball) { ball.Object().Add<SphereCollider>(); });
  Run(0.05);
  Run(0.5);
  EXPECT_NEAR(trigger.handles[0]->LocalRotation().ToEuler().x, 45, 0.01);
  const Color still = look.SharedMaterial()->Color("_ColorMain");
  // The lamp must end at the platform's middle colour divided by 1.5; a red of 0.6 would become
  // 0.4.
  EXPECT_FLOAT_EQ(still.r * 1.5f, theme.platformMat->Color("_MidColor").r)
      << "the trigger must have the colours of this level";
  // The flashing must have stopped, so the colour may not change any more.
  Run(0.2);
  EXPECT_EQ(look.SharedMaterial()->Color("_ColorMain"), still);
  // The ball leaves the trigger and enters it again. A switch that worked twice would turn the
  // handle further or back, away from 45 degrees.
  mc::Instance()->Place().SetPosition({0, 50, 0});
  Run(0.1);
  mc::Instance()->Place().SetPosition({});
  Run(0.5);
  EXPECT_NEAR(trigger.handles[0]->LocalRotation().ToEuler().x, 45, 0.01);
}

}  // namespace
}  // namespace game
