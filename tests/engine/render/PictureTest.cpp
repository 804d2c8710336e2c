// Draws off screen and checks the pictures. They stay in /tmp, for people to look at.
#include <gtest/gtest.h>

#include <algorithm>

#include "Tower.h"
#include "engine/Loop.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Gl.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Trail.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"

using namespace engine;
using base::Color;
using base::Rotation;
using base::Vec3;

namespace {
class PictureTest : public testing::Test {
 protected:
  static void Open(int width, int height) {
    Window::Open("test", width, height, true);
    Graphics::Open();
  }
  ~PictureTest() override {
    Loop::Quit();
    Graphics::Close();
    Window::Close();
  }

  void Save(const std::string& name) {
    const std::string path = testing::TempDir() + name + ".png";
    Graphics::SavePicture(path);
    Files::SetAssetFolder("");
    picture = gl::ReadPicture(path);
    Files::SetAssetFolder("assets");
  }
  Color At(float x, float y) const {  // as shares of the picture, from the upper left
    const auto column = static_cast<std::size_t>(x * static_cast<float>(picture.width));
    const auto row = static_cast<std::size_t>(y * static_cast<float>(picture.height));
    const std::size_t start = (row * static_cast<std::size_t>(picture.width) + column) * 4;
    const auto part = [&](std::size_t i) {
      return static_cast<float>(static_cast<unsigned char>(picture.bytes[start + i])) / 255;
    };
    return {part(0), part(1), part(2), 1};
  }
  void ExpectColor(float x, float y, const char* hex, float tolerance = 0.12f) const {
    const Color is = At(x, y), wanted = Color::Hex(hex);
    const float off = Vec3{is.r - wanted.r, is.g - wanted.g, is.b - wanted.b}.Length();
    EXPECT_LT(off, tolerance) << "at " << x << " " << y << ": " << is.r << " " << is.g << " " << is.b;
  }
  static float Brightness(Color color) { return color.r + color.g + color.b; }

  gl::Pixels picture;
};

void AddDrops(Vec3 at) {
  const Color paint = Material::Named("ball").Color("_MidColor");
  Particles& drops =
      Scenes::Active().AddObject("Drops", {.position = at, .rotation = Rotation::Euler(-90, 0, 0)}).Add<Particles>();
  drops.SetStyle({.picture = "drop",
                  .color = paint,
                  .endColor = paint,
                  .size = 0.68f,
                  .endSize = 0.3f,
                  .speed = 19,
                  .spread = 50,
                  .gravity = 85,
                  .lifetime = 0.45f,
                  .burst = 8,
                  .turns = false});
  drops.Play();
}

void AddSparks(Vec3 at) {
  Particles& sparks = Scenes::Active().AddObject("Sparks", {.position = at}).Add<Particles>();
  sparks.SetStyle({.picture = "disc",
                   .endColor = Color::Hex("FFB13A00"),
                   .colors = {Color::Hex("FFF3B0"), Color::Hex("FFB13A")},
                   .size = 0.35f,
                   .endSize = 0.2f,
                   .speed = 60,
                   .spread = 180,
                   .lifetime = 0.5f,
                   .burst = 70,
                   .streak = 0.035f});
  sparks.Play();
}

// Lets the ball fall to its place in ten frames, and draws only the last.
void Fall(GameObject& ball, float to, RunLight light) {
  for (int i = 9; i >= 0; --i) {
    ball.Place().SetPosition({0, to + 1.48f * static_cast<float>(i), -8.6f});
    light.ball = ball.Place().Position();
    light.ballRadius = 1.7f;
    Graphics::LightRun(light);
    Graphics::SetDrawing(i == 0);
    Loop::RunFrame(1 / 60.0);
  }
}

class RunPictureTest : public PictureTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Widths, RunPictureTest, testing::Values(1080, 540));

TEST_P(RunPictureTest, ARunHasTheExpectedColorsAndFewDrawCalls) {
  Open(GetParam(), GetParam() * 16 / 9);
  tower::AddCamera(1.7f);
  tower::AddRings();
  tower::AddTrunk();
  tower::AddSplat({0.1f, 0, -8.7f}, 8.6f, 0);
  tower::AddSplat({8.3f, 0, 3.6f}, 7.4f, 1);
  tower::AddSplat({1, -30, -10}, 7.4f, 3);  // beyond the edge
  tower::AddSplat({-8.6f, 0, 3.2f}, 7.4f, 2);
  GameObject& ball = tower::AddBall(0);
  Trail& trail = ball.Add<Trail>();
  trail.SetWidth(1.7f * 1.9f);
  trail.SetColor(Material::Named("ball").Color("_MidColor"));
  trail.SetSeconds(0.2f);
  AddDrops({0, 0.2f, -8.7f});
  Fall(ball, 6.9f, {});
  EXPECT_LE(Graphics::FrameCounts().drawCalls, 20);
  EXPECT_LE(Graphics::FrameCounts().triangles, 40000);
  Save("run-" + std::to_string(GetParam()));

  ExpectColor(0.49f, 0.36f, "FFB21E");   // the ball
  ExpectColor(0.03f, 0.02f, "4460F8");   // the sky above
  ExpectColor(0.35f, 0.475f, "5EE0D0");  // an inlay in the sun
  ExpectColor(0.27f, 0.495f, "A80F48");  // the edge of a dangerous piece
  ExpectColor(0.5f, 0.97f, "F0FCFF");    // the clouds in front
  EXPECT_LT(Brightness(At(0.5f, 0.62f)), Brightness(At(0.40f, 0.475f)) - 0.3f) << "the roof must throw a shadow";
}

TEST_F(PictureTest, FeverHasTheExpectedColorsAndFewDrawCalls) {
  Open(1080, 1920);
  tower::AddCamera(-0.5f);
  tower::AddRings(true);
  tower::AddTrunk();
  GameObject& ball = tower::AddBall(0);
  Renderer& flame = ball.AddChild("Flame").Add<Renderer>();
  flame.SetMesh(Mesh::Named("quad"));
  flame.SetMaterial(Material::Named("flame"));
  AddSparks({0, 0, -8.7f});
  Fall(ball, -0.5f, {.height = -2.2f, .fever = 1});
  EXPECT_LE(Graphics::FrameCounts().drawCalls, 25);
  EXPECT_LE(Graphics::FrameCounts().triangles, 60000);
  Save("fever");
  ExpectColor(0.03f, 0.02f, "501AA0");
  ExpectColor(0.5f, 0.44f, "FFE060", 0.3f);

  Overrides& look = ball.Get<Renderer>()->overrides;
  look.SetColor("_MidColor", Color::Hex("00FF00"));
  look.SetNumber("_GlobalLightIntensity", 1.5f);
  Save("fever-lit");
  ExpectColor(0.5f, 0.44f, "00FF00", 0.3f);  // a ball that is lit up burns in its own colour
}

TEST_F(PictureTest, RingGivesWayUnderTheBall) {
  Open(540, 960);
  tower::AddCamera(1.7f);
  tower::AddRings();
  const auto findEdge = [&] {  // height where the front piece ends below the sky; its rim does not flash
    Save("pressed");
    float y = 0.535f;
    while (y < 0.7f && At(0.5f, y).r < 0.45f) y += 0.001f;
    return y;
  };
  const float still = findEdge();
  const auto now = static_cast<float>(Clock::GameTime());
  Graphics::SetGlobal("_PlatformHitPosition", {0, 0, -8.6f, 0});
  Graphics::SetGlobal("_PlatformBounceParameters", {-3, 10, 3, 10});
  Graphics::SetGlobal("_BounceSpeed", 30);
  Graphics::SetGlobal("_PlatformHitTime", now);
  EXPECT_GT(findEdge(), still + 0.002f);
  Graphics::SetGlobal("_PlatformBounceParameters", {-1.3f, 10, 3, 10});  // the ball has left it and gets slower
  Graphics::SetGlobal("_BounceSpeed", 100);
  EXPECT_NEAR(findEdge(), still, 0.0001f);
  Graphics::SetGlobal("_BounceSpeed", 1);
  EXPECT_GT(findEdge(), still + 0.0005f) << "a slow ring has not returned to its place yet";
  Graphics::SetGlobal("_BounceSpeed", 30);
  Graphics::SetGlobal("_PlatformHitTime", now - 1);
  EXPECT_NEAR(findEdge(), still, 0.0001f);
}

TEST_F(PictureTest, OnlyDeadlyPiecesFlashWhenTheBallHasDied) {
  Open(540, 960);
  tower::AddCamera(1.7f);
  tower::AddRings();
  const auto count = [&](const Color& color) {  // in the upper ring
    int found = 0;
    for (float y = 0.36f; y < 0.5f; y += 0.01f) {
      for (float x = 0.05f; x < 1; x += 0.01f) {
        const Color at = At(x, y);
        found += std::abs(at.r - color.r) + std::abs(at.g - color.g) + std::abs(at.b - color.b) < 0.5f;
      }
    }
    return found;
  };
  const Color deadly = Color::Hex("A80F48"), safe = Color::Hex("2FD6C3");
  Save("alive");
  const int wasDeadly = count(deadly), wasSafe = count(safe);
  ASSERT_GT(wasDeadly, 50);
  Graphics::SetGlobal("_PlatformHitPosition", {-6.8f, 0, -5.3f, 0});
  Graphics::SetGlobal("_PlatformFlash", 1);
  Save("dead");
  EXPECT_LT(count(deadly), wasDeadly / 2);
  EXPECT_GE(count(safe), wasSafe);
}

// Objects on land cast a shadow there, even from outside the picture, and the shadow moves with them.
TEST_F(PictureTest, ObjectsCastShadowsOnLand) {
  Open(256, 256);
  Scene& scene = Scenes::Active();
  scene.AddObject("Camera", {.position = {0, 20, 0}, .rotation = Rotation::Euler(90, 0, 0)})
      .Add<Camera>()
      .SetFieldOfView(30);
  const auto add = [&](const char* mesh, const char* material, const base::Pose& pose) {
    Renderer& renderer = scene.AddObject(mesh, pose).Add<Renderer>();
    renderer.SetMesh(Mesh::Named(mesh));
    renderer.SetMaterial(Material::Named(material));
    return base::Ref<Transform>(renderer.Place());
  };
  add("quad", "land", {.scale = {20, 1, 20}});
  const base::Ref<Transform> cube = add("cube", "ground", {.position = {-2, 2, -2}});
  const auto isDark = [&](float x, float z) {
    return Brightness(At(0.5f + x / 10.72f, 0.5f - z / 10.72f)) < 0.8f * Brightness(At(0.9f, 0.9f));
  };
  Save("on land");
  EXPECT_TRUE(isDark(-1.05f, -0.85f));
  EXPECT_FALSE(isDark(2.95f, -0.85f));
  cube->SetPosition({2, 2, -2});
  Save("on land");
  EXPECT_FALSE(isDark(-1.05f, -0.85f));
  EXPECT_TRUE(isDark(2.95f, -0.85f));
  cube->SetPosition({-9, 9, 0});
  Save("on land");
  EXPECT_TRUE(isDark(-4.7f, 5.2f));
}

// Only clockwise faces are visible, and left and right are not swapped.
TEST_F(PictureTest, FrontFacesAreClockwise) {
  Open(64, 64);
  Mesh& mesh = Mesh::Create("triangles");
  for (const Vec3 at : {Vec3{-3, -1, 5}, {-2, 1, 5}, {-1, -1, 5}, {1, -1, 5}, {2, 1, 5}, {3, -1, 5}}) {
    mesh.vertices.push_back({at, -Vec3::Forward, {}, {1, 0, 0, 1}});
  }
  mesh.parts = {{0, 1, 2, 3, 5, 4}};
  mesh.Upload();
  Renderer& renderer = Scenes::Active().AddObject("Triangles").Add<Renderer>();
  renderer.SetMesh(mesh);
  renderer.SetMaterial(Material::Named("plain"));
  Save("faces");
  ExpectColor(0.16f, 0.5f, "FF0000");
  EXPECT_GT(At(0.84f, 0.5f).b, 0.5f) << "the second triangle faces away, so the sky must be visible there";
  mesh.Destroy();
}

// While a scene changes, its last picture stays visible, then fades out.
TEST_F(PictureTest, HeldPictureDissolves) {
  Open(64, 64);
  const auto pass = [](double seconds) { Loop::RunFrame(seconds); };
  Picture& screen = Scenes::Active().AddObject("Screen").Add<Canvas>().Area().AddChild<Picture>("All", Layout::Fill());
  screen.SetColor(Color::Hex("FF0000"));
  pass(0.1);
  Graphics::HoldPicture();
  screen.SetColor(Color::Hex("0000FF"));
  pass(0.5);
  Save("held");
  ExpectColor(0.5f, 0.5f, "FF0000", 0.02f);
  Graphics::Dissolve(0.2f);
  pass(0.1);
  Save("dissolving");
  ExpectColor(0.5f, 0.5f, "800080", 0.02f);
  pass(0.15);
  Save("dissolved");
  ExpectColor(0.5f, 0.5f, "0000FF", 0.02f);
}
TEST_F(PictureTest, TheWorldBehindAPopupsGroundIsDrawnOnlyOnce) {
  Open(270, 480);
  tower::AddCamera(1.7f);
  tower::AddRings();
  Canvas& canvas = Scenes::Active().AddObject("Canvas").Add<Canvas>();
  Drawing& ground = canvas.Area().AddChild<Drawing>("Ground", Layout::Fill());
  Group& popup = ground.Object().Add<Group>();
  ground.SetPainter([](Brush& brush, base::Vec2 size) {
    const Color red = Color::Hex("FF0000").WithAlpha(0.7f);
    brush.Box({}, size, {.top = red, .bottom = red, .blurs = true});
  });
  const auto drawn = [] {
    Loop::RunFrame(1 / 60.0);
    return Graphics::FrameCounts().triangles;
  };
  Graphics::HideWorld(true);  // as before the world is drawn
  drawn();
  Graphics::HideWorld(false);
  EXPECT_GT(drawn(), 1000) << "the world must be drawn once more for the blurred ground of the popup";
  EXPECT_LT(drawn(), 10);
  Save("ground");
  EXPECT_GT(At(0.5f, 0.5f).r, At(0.5f, 0.5f).b + 0.2f);
  popup.SetAlpha(0.5f);
  EXPECT_GT(drawn(), 1000) << "the world must be drawn while the ground is transparent";
}

TEST_F(PictureTest, SkinsKeepTheirPatternsAfterManyOthersWereDrawn) {
  Open(100, 100);
  GameObject& camera = Scenes::Active().AddObject("Camera", {.position = {0, 0, -4}});
  camera.Add<Camera>().SetFieldOfView(40);
  const auto addBall = [](Vec3 at) -> Renderer& {
    Renderer& ball = Scenes::Active().AddObject("Ball", {.position = at}).Add<Renderer>();
    ball.SetMesh(Mesh::OfSkin("ball"));
    ball.SetMaterial(Material::Named("ball"));
    return ball;
  };
  Renderer &own = addBall({-0.7f, 0, 0}), &other = addBall({0.7f, 0, 0});
  constexpr int beachDay = 1, balls = 20;
  own.overrides.SetNumber("_Skin", beachDay);
  std::string first;                // the half of the picture with the player's ball, at first
  std::vector<std::string> others;  // the other half
  for (int i = 0; i < 2 * balls; ++i) {
    other.overrides.SetNumber("_Skin", static_cast<float>(i % balls));
    Save("balls");
    std::string left, right;
    const std::size_t half = picture.bytes.size() / static_cast<std::size_t>(2 * picture.height);
    for (std::size_t at = 0; at < picture.bytes.size(); at += 2 * half) {
      left += picture.bytes.substr(at, half);
      right += picture.bytes.substr(at + half, half);
    }
    if (first.empty()) first = left;
    EXPECT_TRUE(left == first) << "the player's own ball changes beside ball " << i % balls;
    EXPECT_EQ(std::ranges::find(others, right) - others.begin(), i % balls)
        << "the pattern looks like that of another ball";
    if (i < balls) others.push_back(right);
  }
}

TEST_F(PictureTest, PortrayDrawsATemplateIntoASprite) {
  Open(200, 200);
  static const bool added = [] {
    const auto add = [](const char* name, const char* material) {
      Templates().Add(name, [material](GameObject& object) {
        Renderer& ball = object.Add<Renderer>();
        ball.SetMesh(Mesh::Named("sphere"));
        ball.SetMaterial(Material::Named(material));
      });
    };
    add("Red thing", "danger");
    add("Blue thing", "ring");
    return true;
  }();
  ASSERT_TRUE(added);
  Canvas& canvas = Scenes::Active().AddObject("Canvas").Add<Canvas>();
  Picture& ground = canvas.Area().AddChild<Picture>("Ground", Layout::Fill());
  ground.SetColor(Color::White);
  Graphics::Portray("thing", Template::Named("Red thing"), 2, 128);
  canvas.Area().AddChild<Picture>("Portrait", Layout::Fill()).SetSprite("thing");
  Loop::RunFrame(1 / 60.0);
  Save("portrait");
  EXPECT_GT(At(0.5f, 0.5f).r, 2 * At(0.5f, 0.5f).g);
  ExpectColor(0.1f, 0.5f, "FFFFFF");
  Graphics::Portray("thing", Template::Named("Blue thing"), 2, 128);
  Loop::RunFrame(1 / 60.0);
  Save("portrait");
  EXPECT_GT(At(0.5f, 0.5f).g, At(0.5f, 0.5f).r) << "the new portrait must replace the old one";
}

}  // namespace
