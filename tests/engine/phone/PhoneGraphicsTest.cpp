// Pictures on graphics cards that behave differently from those of desktops.
#include <GLES3/gl3.h>
#include <gtest/gtest.h>

#include "PhoneCard.h"
#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Gl.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Picture.h"

using namespace engine;
using base::Color;

namespace {
constexpr int width = 270, height = 480;

class PhoneGraphicsTest : public testing::Test {
 protected:
  PhoneGraphicsTest() {
    gl::assumesCard = true;
    PhoneCard::smoothsInTiles = PhoneCard::refusesSamples = false;
  }
  ~PhoneGraphicsTest() override {
    Loop::Quit();
    Graphics::Close();
    Window::Close();
    gl::assumesCard = false;
  }

  // Shows a ball in the sky, below an interface with a picture of a cube.
  void Open() {
    Window::Open("test", width, height, true);
    if (hasNumberedWindow) NumberWindow();
    Graphics::Open();
    Scene& scene = Scenes::Active();
    scene.AddObject("Camera", {.position = {0, 0, -5}}).Add<Camera>().SetFieldOfView(60);
    Renderer& ball = scene.AddObject("Ball").Add<Renderer>();
    ball.SetMesh(Mesh::Named("sphere"));
    ball.SetMaterial(Material::Named("ring"));
    static const bool isAdded = [] {
      Templates().Add("Cube", [](GameObject& object) {
        Renderer& cube = object.Add<Renderer>();
        cube.SetMesh(Mesh::Named("cube"));
        cube.SetMaterial(Material::Named("danger"));
      });
      return true;
    }();
    ASSERT_TRUE(isAdded);
    canvas = scene.AddObject("Canvas").Add<Canvas>();
    Graphics::Portray("cube", Template::Named("Cube"), 1, 128);
    canvas->Area().AddChild<Picture>("Cube", Layout::TopLeft({300, 300}, {50, 50})).SetSprite("cube");
    Frame();
  }

  // Simulates an iPhone, where frame buffer 0 is not visible.
  void NumberWindow() {
    glGenRenderbuffers(1, &windowBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, windowBuffer);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glGenFramebuffers(1, &windowFrame);
    glBindFramebuffer(GL_FRAMEBUFFER, windowFrame);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, windowBuffer);
  }

  static void Frame(double seconds = 1 / 60.0) { Loop::RunFrame(seconds); }
  static int MovesOfAFrame() {
    PhoneCard::Begin(width, height);
    Frame();
    return PhoneCard::CountMoves();
  }

  // Without alpha, the lowest row first.
  std::string InWindow() const {
    std::string pixels(4 * width * height, '\0');
    glBindFramebuffer(GL_READ_FRAMEBUFFER, windowFrame);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (std::size_t alpha = 3; alpha < pixels.size(); alpha += 4) pixels[alpha] = '\xff';
    return pixels;
  }
  static std::string Saved() {
    const std::string path = testing::TempDir() + "phone.png";
    Graphics::SavePicture(path);
    Files::SetAssetFolder("");
    const gl::Pixels picture = gl::ReadPicture(path);
    Files::SetAssetFolder("assets");
    std::string pixels;
    for (int y = height; y-- > 0;) pixels.append(picture.bytes, static_cast<std::size_t>(4 * width * y), 4 * width);
    return pixels;
  }
  static int Difference(const std::string& one, const std::string& other) {  // the largest of all pixels
    int most = 0;
    for (std::size_t i = 0; i < one.size(); ++i) {
      most = std::max(most, std::abs(static_cast<unsigned char>(one[i]) - static_cast<unsigned char>(other[i])));
    }
    return most;
  }

  bool hasNumberedWindow = false;
  GLuint windowFrame = 0, windowBuffer = 0;
  base::Ref<Canvas> canvas;
};

TEST_F(PhoneGraphicsTest, AFrameNeedsFewTransfersOfTheWholeScreen) {
  PhoneCard::smoothsInTiles = true;
  Open();
  Frame();
  EXPECT_EQ(MovesOfAFrame(), 3) << "the world is stored, read, and stored in the window with the interface";
  Graphics::Dissolve(0.1f);
  EXPECT_LE(MovesOfAFrame(), 8);
  Frame(0.2);
  EXPECT_EQ(MovesOfAFrame(), 3) << "the dissolve must cost nothing after its end";
  Graphics::LightRun({.fever = 1});
  Frame();  // paints the sky of fever
  Graphics::LightRun({.fever = 1});
  EXPECT_LE(MovesOfAFrame(), 8) << "the glow of a fever needs at most 8 moves";

  Drawing& ground = canvas->Area().AddChild<Drawing>("Ground", Layout::Fill());
  ground.SetPainter([](Brush& brush, base::Vec2 size) { brush.Box({}, size, {.blurs = true}); });
  Frame();
  EXPECT_EQ(MovesOfAFrame(), 1) << "the world is not drawn behind a popup that hides it";
}

TEST_F(PhoneGraphicsTest, ThePictureReachesAWindowWithAnyFrameBufferNumber) {
  hasNumberedWindow = true;
  Open();
  const auto expectPicture = [this](const char* when) {
    GLint frame = 0, buffer = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &frame);
    glGetIntegerv(GL_RENDERBUFFER_BINDING, &buffer);
    EXPECT_EQ(frame, static_cast<GLint>(windowFrame)) << when;
    EXPECT_EQ(buffer, static_cast<GLint>(windowBuffer))
        << when << ": iPhones show the render buffer that is bound at the end of a frame";
    const std::string seen = InWindow();
    EXPECT_LE(Difference(seen, Saved()), 2) << when;
  };
  expectPicture("usually");
  Graphics::HoldPicture();
  canvas->Object().SetActive(false);
  Frame();
  expectPicture("while a picture is held");
  Graphics::Dissolve(0);
  Graphics::LightRun({.fever = 1});
  Frame();
  const std::string fever = InWindow();
  Graphics::LightRun({});
  Frame();
  EXPECT_GT(Difference(fever, InWindow()), 20);
}

// The window's picture cannot be read back. The dissolve must start from it nevertheless, whatever has changed since.
TEST_F(PhoneGraphicsTest, HoldPictureKeepsThePictureInTheWindow) {
  Open();
  const std::string before = InWindow();
  canvas->Object().SetActive(false);
  Scenes::Active().AddObject("Other camera", {.position = {0, 9, -9}});
  Graphics::HoldPicture();
  Frame();
  EXPECT_LE(Difference(InWindow(), before), 1);
}

TEST_F(PhoneGraphicsTest, EdgesAreRoughWhenMemoryForSmoothOnesIsMissing) {
  const base::LogCapture log;
  PhoneCard::refusesSamples = true;
  Open();
  const std::string rough = InWindow();
  EXPECT_TRUE(log.Has("no smooth edges"));
  Graphics::Close();
  PhoneCard::refusesSamples = false;
  Graphics::Open();
  Frame();
  const std::string smooth = InWindow();
  int different = 0;
  for (std::size_t i = 0; i < smooth.size(); i += 4) different += smooth.compare(i, 4, rough, i, 4) != 0;
  EXPECT_GT(different, 50);
  EXPECT_LT(different, width * height / 50) << "only pixels at edges may differ";
}

TEST_F(PhoneGraphicsTest, ANewContextShowsTheSamePicture) {
  Open();
  const std::string before = InWindow();
  Window::LoseContext();
  Frame(1e-9);
  EXPECT_EQ(Difference(InWindow(), before), 0);
}

// A page covers the world. Parts under its opaque areas are not drawn, which must not be visible.
TEST_F(PhoneGraphicsTest, SkippingCoveredPartsOfAPageDoesNotChangeThePicture) {
  Open();
  Rect& page = canvas->Area().AddPanel("Page", Layout::Fill());
  const auto add = [&page](const char* name, const Layout& layout, const BoxStyle& style) -> Drawing& {
    Drawing& drawing = page.AddChild<Drawing>(name, layout);
    drawing.SetPainter([style](Brush& brush, base::Vec2 size) { brush.Box({}, size, style); });
    return drawing;
  };
  const Color red = Color::Hex("C03040"), blue = Color::Hex("3050C0"), green = Color::Hex("30A050");
  add("Ground", Layout::Fill(), {.top = Color::White, .bottom = red});
  add("Shadow", Layout::Center({700, 700}, {0, 300}), {.top = blue, .bottom = blue, .rounding = 90, .softness = 60});
  add("Round", Layout::Center({660, 660}, {0, 300}),
      {.top = green, .bottom = Color::White, .rounding = 330, .edge = 20, .edgeColor = blue});
  add("Glass", Layout::Center({900, 200}, {0, 300}), {.top = red.WithAlpha(0.5f), .bottom = blue.WithAlpha(0.2f)});
  Drawing& turned =
      add("Turned", Layout::Center({500, 300}, {0, -300}), {.top = blue, .bottom = green, .rounding = 40});
  turned.Place().SetLocalRotation(base::Rotation::Euler(0, 0, 20));
  add("Fading", Layout::Center({300, 300}, {0, -300}), {}).Object().Add<Group>().SetAlpha(0.5f);
  Rect& window = page.AddPanel("Window", Layout::Center({400, 150}, {200, -700}));
  window.Object().Add<Mask>();
  window.AddChild<Picture>("Half seen", Layout::Center({400, 400}, {100, 200})).SetColor(green);
  add("Swept", Layout::Center({250, 250}, {-300, -700}), {.top = blue, .bottom = blue, .rounding = 125, .sweep = 0.7f});
  Frame();
  PhoneCard::Begin(width, height);
  Frame();
  EXPECT_EQ(PhoneCard::CountMoves(), 1) << "this screen covers the world, so the world must not be drawn";
  const std::string seen = InWindow();
  EXPECT_LE(Difference(seen, Saved()), 4);  // saved pictures are always drawn completely
}

// Phones calculate with 16 bits unless a shader requests more, which gives only whole units at this height.
TEST_F(PhoneGraphicsTest, SlowMovementsAreEven) {
  Open();
  canvas->Area().AddChild<Picture>("White", Layout::Fill()).SetColor(Color::White);
  Picture& bar = canvas->Area().AddChild<Picture>("Bar", Layout::At({0, 0}, {1080, 40}, {}));
  bar.SetColor(Color::Black);
  const auto middle = [this] {  // centre of the bar, in pixels
    const std::string pixels = InWindow();
    float sum = 0, weighted = 0;
    for (std::size_t y = height / 2; y < height; ++y) {
      const float dark = 1 - static_cast<float>(static_cast<unsigned char>(pixels[4 * (y * width + width - 5)])) / 255;
      sum += dark;
      weighted += dark * static_cast<float>(y);
    }
    return weighted / sum;
  };
  const float step = 0.6f, perPixel = 1080.0f / width;
  float before = 0;
  for (int i = 0; i < 12; ++i) {
    bar.Area().SetPosition({0, 1500 + step * static_cast<float>(i)});
    Frame();
    const float now = middle();
    if (i > 0) EXPECT_NEAR(now - before, step / perPixel, 0.05f) << "step " << i;
    before = now;
  }
}
}  // namespace
