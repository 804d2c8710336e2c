// The first scene: starts the services, and leads into a level.
#include "scenes/gameplay/StartupScene.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/config/RemoteConfigsLoader.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/VortelAdsManager.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/HapticController.h"
#include "game/meta/saga/SagaMapSoundManager.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

namespace scenes {
using namespace game;

namespace {
class StartWithLevel : public Component {
  void OnStart() override {
    sdk::MorvikTevlaBehaviour::Start();
    StartRoutine(LoadLevel());
  }
  static Routine LoadLevel() {
    co_await Until(RemoteConfigsLoader::IsInitialized);
    Scenes::Load("MainScene");
  }
};

void AddSounds(GameObject& object) {
  SagaMapSoundManager& sounds = object.Add<SagaMapSoundManager>();
  for (int cue = 0; cue <= static_cast<int>(SagaMapSoundEffectType::FeverBreak); ++cue) {
    const auto type = static_cast<SagaMapSoundEffectType>(cue);
    Sound& sound = object.AddChild(std::string(NameOf(type))).Add<Sound>();
    sound.SetClip(std::string(NameOf(type)));
    sounds.soundsList0.push_back({.soundEffectType = type, .soundAudioSource = sound});
  }
  sounds.soundsList1 = sounds.soundsList2 = sounds.soundsList3 = sounds.soundsList0;
}

Routine BuildStartup(Scene& scene) {
  scene.AddObject("Configuration").Add<RemoteConfigsLoader>();
  GameObject& services = scene.AddObject("Services");
  services.KeepBetweenScenes();
  services.Add<VortelAnalyticsManager>();
  services.Add<VortelAdsManager>();
  services.Add<HapticController>();
  services.Add<SceneLoader>();
  AddSounds(services);
  scene.AddObject("Start").Add<StartWithLevel>();
  co_return;
}
}  // namespace

void AddStartup(Scenes& list) { list.Add("Startup", BuildStartup); }

}  // namespace scenes
