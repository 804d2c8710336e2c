// The home screen. Until the map is there, it is a sky with a button.
#include "scenes/startup/HomeScenes.h"

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/flow/SagaMapStartupEvents.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/VisualTransitionController.h"
#include "game/kits/Orders.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/levels/LevelChoice.h"
#include "game/ui/LocalizationManager.h"
#include "game/ui/NavBarManager.h"
#include "scenes/hud/Purse.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {

// Shows the level that comes next.
class HomeScreen : public Component {
 public:
  Ref<Label> level;

 private:
  void OnEnabled() override {
    const int next = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
    std::string text = LocalizationManager::GetString("LEVEL", std::to_string(next + 1));
    if (LevelChoice::Type() == LevelType::ASRM) text = LocalizationManager::GetString("BONUS_LEVEL");
    if (LevelChoice::Type() == LevelType::BOSS) text = LocalizationManager::GetString("BOSS_LEVEL");
    level->SetText(text);
  }
};

Routine BuildMap(Scene& scene) {
  GameObject& manager = scene.AddObject("Scene loader");
  SceneLoader& flow = manager.Add<SceneLoader>();
  manager.Add<VisualTransitionController>();
  GameObject& home = scene.AddObject("Home");
  AddHome(home, flow);
  flow.sagaMapParent = home;
  SagaMapStartupEventsRunner& greetings = manager.Add<SagaMapStartupEventsRunner>();
  greetings.events = {manager.Add<ShowSurveyPopupSagaMapStartupEvent>(),
                      manager.Add<ShowSeasonalWordHuntSagaMapStartupEvent>()};
  co_return;
}

Routine BuildNavBar(Scene& scene) {
  GameObject& object = scene.AddObject("Navigation bar");
  object.Add<Canvas>().SetOrder(CanvasOrder::NavBar);
  object.Add<NavBarManager>().bar = object.Add<Group>();
  co_return;
}

}  // namespace

void PaintSky(Brush& brush, Vec2 size) {
  brush.Box({}, size, {.top = Color::Hex("4A6BFF"), .bottom = Color::Hex("BFF1FF")});
  const Color disc = Color::White.WithAlpha(0.1f);
  for (const float share : {0.34f, 0.48f, 0.63f}) {
    const float radius = size.x * share;
    const Vec2 middle{size.x / 2, size.y * 0.56f}, half{radius, radius};
    brush.Box(middle - half, middle + half, {.top = disc, .bottom = disc, .rounding = radius});
  }
}

void AddHome(GameObject& object, SceneLoader& flow) {
  Canvas& canvas = object.Add<Canvas>();
  Drawing& sky = canvas.Area().AddChild<Drawing>("Sky", Layout::Fill());
  sky.SetPainter(PaintSky);
  sky.SetTakesTouches(true);
  Rect& screen = canvas.SafeArea();
  HomeScreen& home = object.Add<HomeScreen>();
  AddCoinPurse(screen, Layout::TopRight({290, 72}, {40, 80}));
  kit::AddText(screen, "Title", Layout::Center({1000, 260}, {0, 420}), kit::Gold(200), "TOWER", kit::GoldTop);
  home.level = kit::AddText(screen, "Level", Layout::Center({800, 120}, {0, 130}), kit::Title(88));
  Button& play = kit::AddButton(screen, "Play", Layout::Center({560, 184}, {0, -160}), Hue::Mango,
                                LocalizationManager::GetString("PLAY"));
  play.Clicked.Add(&flow, &SceneLoader::AutoLoadCurrentLevel);
  kit::Breathe(play);
}

void AddHomeScenes(Scenes& list) {
  list.Add("SagaMap", BuildMap);
  list.Add("NavBar", BuildNavBar);
}

}  // namespace scenes
