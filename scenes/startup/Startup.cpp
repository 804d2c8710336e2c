#include "scenes/startup/Startup.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/config/RemoteConfigsLoader.h"
#include "game/flow/LoadingScreen.h"
#include "game/flow/Preload.h"
#include "game/flow/VortelAdsManager.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/HapticController.h"
#include "game/meta/saga/SagaMapSoundManager.h"
#include "game/save/SaveDataHost.h"
#include "game/tower/PlatformMeshRegistry.h"
#include "scenes/bonusend/LevelEndTuning.h"
#include "scenes/gameplay/Segments.h"
#include "scenes/kit/Kit.h"
#include "scenes/startup/HomeScenes.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

namespace scenes {
using namespace game;

namespace {

class StartServices : public Component {
  void OnStart() override { sdk::MorvikTevlaBehaviour::Start(); }
};

void AddSounds(GameObject& object) {
  SagaMapSoundManager& sounds = object.Add<SagaMapSoundManager>();
  for (int cue = 0; cue <= static_cast<int>(SagaMapSoundEffectType::FeverBreak); ++cue) {
    const auto type = static_cast<SagaMapSoundEffectType>(cue);
    Sound& sound = object.AddChild(NameOf(type)).Add<Sound>();
    sound.SetClip(NameOf(type));
    sounds.soundsList0.push_back({.soundEffectType = type, .soundAudioSource = sound});
  }
  sounds.soundsList1 = sounds.soundsList2 = sounds.soundsList3 = sounds.soundsList0;
}

// What lives as long as the program.
void AddServices(Scene& scene) {
  scene.AddObject("Configuration").Add<RemoteConfigsLoader>();
  GameObject& services = scene.AddObject("Services");
  services.KeepBetweenScenes();
  services.Add<SaveDataHost>();
  services.Add<VortelAnalyticsManager>();
  services.Add<VortelAdsManager>();
  services.Add<HapticController>();
  services.Add<StartServices>();
  AddSounds(services);
}

Routine BuildStartup(Scene& scene) {
  AddServices(scene);
  scene.AddObject("Start").Add<LightweightPreloadLoader>();
  co_return;
}

LoadingScreen& AddLoadingScreen(Scene& scene) {
  GameObject& object = scene.AddObject("Loading screen");
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(1000);
  Drawing& sky = canvas.Area().AddChild<Drawing>("Sky", Layout::Fill());
  sky.SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("4A6BFF"), .bottom = Color::Hex("BFF1FF")});
  });
  sky.SetTakesTouches(true);
  Rect& screen = canvas.SafeArea();
  kit::AddPicture(screen, "Rays", Layout::Center({1300, 1300}, {0, 160}), "sprites/rays")
      .SetColor(Color::White.WithAlpha(0.25f));
  kit::AddText(screen, "Title", Layout::Center({1000, 260}, {0, 160}), kit::Gold(200), "TOWER", kit::GoldTop);
  Picture& fill = screen.AddChild<Picture>("Bar", Layout::Center({560, 24}, {0, -60}));
  fill.SetColor(Color::White.WithAlpha(0.8f));
  fill.SetRounding(12);

  LoadingScreen& loading = object.Add<LoadingScreen>();
  loading.m_fill = fill;
  loading.group = object.Add<Group>();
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
  auto effect = std::make_unique<WarmCelebrationEffect>();
  effect->_effect = Template::Named("Celebration");
  actions.push_back(std::move(effect));
  auto fonts = std::make_unique<WarmTmpFonts>();
  fonts->_fonts = {"Fredoka_700Bold", "Nunito_900Black"};
  actions.push_back(std::move(fonts));
  co_return;
}

}  // namespace

void AddStartup(Scenes& list) {
  list.Add("Startup", BuildStartup);
  list.Add("Preload", BuildPreload);
  AddHomeScenes(list);
}

}  // namespace scenes
