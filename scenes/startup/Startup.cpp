#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "game/accounts/cloudsave/GameReboot.h"
#include "game/accounts/cloudsave/RestartRequired.h"
#include "game/accounts/linkanddelete/AccountPrompts.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/helpers/Orders.h"
#include "game/home/startup/LoadingScreen.h"
#include "game/home/startup/Preload.h"
#include "game/home/startup/StartGate.h"
#include "game/parts/meshes/PlatformMeshRegistry.h"
#include "game/run/finish/BreakChunkCache.h"
#include "game/save/SaveData.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/Segments.h"
#include "scenes/run/finish/LevelEndTuning.h"
#include "scenes/startup/StartupTemplates.h"

namespace scenes {
using namespace game;

namespace {

void PaintSky(Brush& brush, Vec2 size) {
  brush.Box({}, size, {.top = Color::Hex("4A6BFF"), .bottom = Color::Hex("BFF1FF")});
  const Color disc = Color::White.WithAlpha(0.1f);
  for (const float share : {0.34f, 0.48f, 0.63f}) {
    kit::PaintDisc(brush, {size.x / 2, size.y * 0.56f}, size.x * share, disc);
  }
}

// Paints a curved band round the ball.
void PaintBand(Brush& brush, float radius) {
  constexpr int pieces = 140;
  for (int i = 0; i < pieces; ++i) {
    const float x = (static_cast<float>(2 * i + 1) / pieces - 1) * 0.96f, reach = std::sqrt(1 - x * x);
    const Vec2 along = Vec2{0.87f, 0.5f} * x, across = Vec2{0.5f, -0.87f} * (0.16f + 0.22f * reach);
    const Vec2 place = (Vec2{1, 1} + along + across) * radius, half = Vec2{0.02f, 0.02f + 0.13f * reach} * radius;
    brush.Box(place - half, place + half, {.top = Color::Hex("FFF6E0"), .bottom = Color::Hex("FFE3B8"), .turn = 30});
  }
}

void PaintBall(Brush& brush, Vec2 size) {
  const float radius = size.x / 2;
  const Vec2 center = size * 0.5f;
  kit::PaintDisc(brush, center, radius * 1.1f, Color::White.WithAlpha(0.7f), radius * 0.6f);
  brush.Box({}, size, {.top = Color::Hex("FFC94A"), .bottom = Color::Hex("FF8212"), .rounding = radius, .shade = 0.5f});
  kit::PaintDisc(brush, center + Vec2{-0.2f, 0.3f} * radius, radius * 0.4f, Color::Hex("FFE58A").WithAlpha(0.7f),
                 radius * 0.3f);
  PaintBand(brush, radius);
  const Vec2 glint = {size.x * 0.27f, size.y * 0.76f}, dot = {size.x * 0.46f, size.y * 0.83f};
  brush.Box(glint, glint + Vec2{0.16f, 0.075f} * size.x, {.rounding = size.x * 0.037f, .turn = 28});
  kit::PaintDisc(brush, dot, size.x * 0.028f, Color::White, 0);
}

// A ball that hops on the progress bar.
void AddBall(Rect& screen, Vec2 ground) {
  constexpr Vec2 size = {190, 190};
  constexpr float height = 190, rise = 0.36f, squash = 0.07f;
  Rect& ball = screen.AddPanel("Ball", Layout::Center(size, ground + Vec2{0, size.y / 2}));
  ball.AddChild<Drawing>("Body", Layout::Fill()).SetPainter(PaintBall);
  const Vec2 low = ball.Position(), flat = low - Vec2{0, size.y * 0.09f};
  Sequence hop;
  hop.Then(ball.MoveTo(low + Vec2{0, height}, rise).Ease(Ease::OutQuad));
  hop.With(ball.Place().ScaleTo(1, rise));
  hop.Then(ball.MoveTo(low, rise).Ease(Ease::InQuad));
  hop.Then(ball.MoveTo(flat, squash)).With(StretchTo(ball.Place(), {1.14f, 0.82f, 1}, squash));
  hop.Repeat(Tween::Forever).InRealTime().Play(&ball);
}

void AddLogo(Rect& screen) {
  TextStyle letters = kit::Gold(270);
  letters.arch = 1300;
  kit::AddText(screen, "Spin", Layout::Center({1080, 320}, {0, 450}), letters, "SPIN", kit::GoldTop);
  kit::AddText(screen, "Drop", Layout::Center({1080, 320}, {0, 220}), letters, "DROP", kit::GoldTop);
}

LoadingScreen& AddLoadingScreen(Scene& scene) {
  GameObject& object = scene.AddObject("Loading screen");
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Loading);
  Drawing& sky = canvas.Area().AddChild<Drawing>("Sky", Layout::Fill());
  sky.SetPainter(PaintSky);
  sky.SetTakesTouches(true);
  Rect& screen = canvas.SafeArea();
  kit::AddPicture(screen, "Rays", Layout::Center({1300, 1300}, {0, 330}), "sprites/rays")
      .SetColor(Color::White.WithAlpha(0.25f));
  AddLogo(screen);
  constexpr Vec2 middle = {0, -370}, size = {520, 56};
  screen.AddChild<Drawing>("Track", Layout::Center(size, middle)).SetPainter([](Brush& brush, Vec2 area) {
    Moulded(brush).Bar({}, area, 0);
  });
  Picture& fill = screen.AddChild<Picture>("Bar", Layout::Center(size - Vec2{16, 16}, middle));
  fill.SetColor(Hue::Mango.top);
  fill.SetRounding(20);
  AddBall(screen, middle + Vec2{0, size.y / 2});

  LoadingScreen& loading = object.Add<LoadingScreen>();
  loading.fill = fill;
  loading.closeDelay = 0;
  return loading;
}

// A message below the game's name, in place of the progress bar.
GameObject& AddReason(Rect& screen, const std::string& name, const std::string& text) {
  Rect& panel = kit::AddPanel(screen, name, Layout::Center({900, 470}, {0, -320}), Say("ONE_MOMENT"), Hue::Coral);
  kit::AddText(panel, "Text", Layout::Top({780, 300}, 110), kit::Lines(46), text, kit::Ink);
  panel.Object().SetActive(false);
  return panel.Object();
}

void AddStartGate(Scene& scene) {
  Rect& screen = AddLoadingScreen(scene).Get<Canvas>()->SafeArea();
  StartGate& gate = scene.AddObject("Start gate").Add<StartGate>();
  gate.unreadable = AddReason(screen, "Unreadable", Say("PROGRESS_UNREADABLE"));
  gate.inUse = AddReason(screen, "In use", Say("GAME_OPEN_ALREADY"));
}

Routine BuildStartup(Scene& scene) {
  if (StartGate::IsClosed()) {  // before any code here reads the player's files
    AddStartGate(scene);
    co_return;
  }
  BreakChunkCache::ResetStatics();
  SaveData::ResetStatics();
  AccountsBootstrap::ResetStatics();
  RestartRequired::ResetStatics();
  AddLoadingScreen(scene);
  AddServices(scene);
  scene.AddObject("Start").Add<LightweightPreloadLoader>();
  co_return;
}

Routine BuildPreload(Scene& scene) {
  if (!RemoteConfigsLoader::Instance()) AddServices(scene);     // the game was started in this scene
  const bool beginsAgain = !First<LightweightPreloadLoader>();  // an existing loading screen is about to close
  const Ref<LoadingScreen> first = beginsAgain ? nullptr : First<LoadingScreen>();
  const Ref<LoadingScreen> loading = first ? first : Ref<LoadingScreen>(AddLoadingScreen(scene));
  Preload& preload = scene.AddObject("Preload").Add<Preload>();
  preload.loadingScreen = loading;
  preload.platformMeshRegistry = &SegmentMeshes();
  preload.levelFinishFeelTuning = &MultiplierTuning();
  preload.forgetLastPlayer = GameReboot::ResetPlayerStatics;
  auto& actions = preload.preloadActionsConfig.actions;
  actions.push_back(std::make_unique<WaitForRemoteConfigsInitialization>());
  actions.push_back(std::make_unique<LoadSkinDatabase>());
  actions.push_back(std::make_unique<LoadSecondMode>());
  auto fonts = std::make_unique<WarmTmpFonts>();
  fonts->fonts = {"Fredoka_700Bold", "Nunito_900Black"};
  actions.push_back(std::move(fonts));
  actions.push_back(std::make_unique<InitializeMobileNotifications>());
  co_return;
}

}  // namespace

void AddStartup(Scenes& list) {
  list.Add("Startup", BuildStartup);
  list.Add("Preload", BuildPreload);
}

}  // namespace scenes
