#include "scenes/startup/Startup.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/flow/LoadingScreen.h"
#include "game/flow/Preload.h"
#include "game/kits/Orders.h"
#include "game/save/SaveData.h"
#include "game/tower/PlatformMeshRegistry.h"
#include "scenes/bonusend/LevelEndTuning.h"
#include "scenes/gameplay/Segments.h"
#include "scenes/kit/Kit.h"
#include "scenes/startup/Services.h"

namespace scenes {
using namespace game;

namespace {

Routine BuildStartup(Scene& scene) {
  SaveData::ResetStatics();
  AddServices(scene);
  scene.AddObject("Start").Add<LightweightPreloadLoader>();
  co_return;
}

void PaintSky(Brush& brush, Vec2 size) {
  brush.Box({}, size, {.top = Color::Hex("4A6BFF"), .bottom = Color::Hex("BFF1FF")});
  const Color disc = Color::White.WithAlpha(0.1f);
  for (const float share : {0.34f, 0.48f, 0.63f}) {
    const float radius = size.x * share;
    const Vec2 middle{size.x / 2, size.y * 0.56f}, half{radius, radius};
    brush.Box(middle - half, middle + half, {.top = disc, .bottom = disc, .rounding = radius});
  }
}

LoadingScreen& AddLoadingScreen(Scene& scene) {
  GameObject& object = scene.AddObject("Loading screen");
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Loading);
  Drawing& sky = canvas.Area().AddChild<Drawing>("Sky", Layout::Fill());
  sky.SetPainter(PaintSky);
  sky.SetTakesTouches(true);
  Rect& screen = canvas.SafeArea();
  kit::AddPicture(screen, "Rays", Layout::Center({1300, 1300}, {0, 420}), "sprites/rays")
      .SetColor(Color::White.WithAlpha(0.25f));
  kit::AddText(screen, "Title", Layout::Center({1000, 260}, {0, 420}), kit::Gold(200), "TOWER", kit::GoldTop);
  Picture& fill = screen.AddChild<Picture>("Bar", Layout::Center({560, 24}, {0, 200}));
  fill.SetColor(Color::White.WithAlpha(0.8f));
  fill.SetRounding(12);

  LoadingScreen& loading = object.Add<LoadingScreen>();
  loading.m_fill = fill;
  return loading;
}

Routine BuildPreload(Scene& scene) {
  LoadingScreen& loading = AddLoadingScreen(scene);
  Preload& preload = scene.AddObject("Preload").Add<Preload>();
  preload.m_loadingScreen = loading;
  preload._platformMeshRegistry = &SegmentMeshes();
  preload._levelFinishFeelTuning = &MultiplierTuning();
  auto& actions = preload.preloadActionsConfig.actions;
  actions.push_back(std::make_unique<WaitForRemoteConfigsInitialization>());
  actions.push_back(std::make_unique<LoadSkinDatabase>());
  auto effect = std::make_unique<WarmCelebrationEffect>();
  effect->_effect = Template::Named("Celebration");
  actions.push_back(std::move(effect));
  auto fonts = std::make_unique<WarmTmpFonts>();
  fonts->_fonts = {"Fredoka_700Bold", "Nunito_900Black"};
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
