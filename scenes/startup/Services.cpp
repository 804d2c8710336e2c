#include "scenes/startup/Services.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/config/RemoteConfigsLoader.h"
#include "game/flow/InterstitialManager.h"
#include "game/flow/NotificationManager.h"
#include "game/flow/PlaneModeController.h"
#include "game/flow/PlayTimeCounter.h"
#include "game/flow/ScenePerformanceTracker.h"
#include "game/flow/VortelAdsManager.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/HapticController.h"
#include "game/meta/saga/SagaMapSoundManager.h"
#include "game/save/SaveDataHost.h"
#include "game/ui/SoundController.h"
#include "scenes/kit/Kit.h"
#include "scenes/startup/AdPlaceholder.h"
#include "scenes/startup/BreakPanel.h"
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

NotificationManagerConfig Reminders() {
  NotificationManagerConfig config;
  const auto add = [&config](int id, const char* title, const char* text) {
    NotificationConfig& reminder = config.retentionNotifications.emplace_back();
    reminder.id = id;
    reminder.title = title;
    reminder.text = text;
    reminder.group = "reminders";
  };
  add(1, "The tower misses you!", "Your next level is waiting. One bounce?");
  add(2, "Ready to bounce?", "Come back and beat your best score.");
  add(3, "Your ball is getting rusty", "Spin the tower and set it free.");
  return config;
}

// Covers the screen until the device is online.
void AddOfflinePopup(Scene& scene) {
  GameObject& gate = scene.AddObject("Offline gate");
  PlaneModeController& controller = gate.Add<PlaneModeController>();
  GameObject& popup = gate.AddChild("Popup");
  controller._PopUpBlocker = popup;
  Canvas& canvas = popup.Add<Canvas>();
  canvas.SetOrder(2000);
  Picture& cover = canvas.Area().AddChild<Picture>("Cover", Layout::Fill());
  cover.SetColor(Color::Hex("2E1C7A").WithAlpha(0.8f));
  cover.SetTakesTouches(true);
  Rect& panel = kit::AddPanel(canvas.SafeArea(), "Panel", Layout::Center({900, 810}), "OFFLINE", Hue::Coral);
  kit::AddPicture(panel, "Icon", Layout::Top({190, 190}, 120), "icons/globe-showing-americas");
  TextStyle heading = kit::Plain(54), note = kit::Note(38);
  heading.wraps = note.wraps = true;
  controller._topText = kit::AddText(panel, "Top", Layout::Top({780, 150}, 330), heading, "", kit::Ink);
  controller._bottomText = kit::AddText(panel, "Bottom", Layout::Top({780, 70}, 480), note, "", kit::Soft);
  Button& again = kit::AddButton(panel, "TryAgain", Layout::Bottom({520, 150}, 54), Hue::Mango, "TRY AGAIN",
                                 "glyphs/arrows-clockwise");
  again.Clicked.Add(&controller, &PlaneModeController::ManualRetryConnection);
  controller._popupTryAgainButton = again.Area();
}

}  // namespace

void AddServices(Scene& scene) {
  scene.AddObject("Configuration").Add<RemoteConfigsLoader>();
  GameObject& services = scene.AddObject("Services");
  services.KeepBetweenScenes();
  services.Add<SaveDataHost>();
  services.Add<VortelAnalyticsManager>();
  services.Add<ScenePerformanceTracker>();
  services.Add<PlayTimeCounter>();
  services.Add<VortelAdsManager>();
  services.Add<InterstitialManager>();
  services.Add<NotificationManager>()._config = Reminders();
  services.Add<HapticController>();
  services.Add<SoundController>();
  services.Add<StartServices>();
  AddSounds(services);
  AddOfflinePopup(scene);
  AddBreakPanel(scene);
  AddAdPlaceholder(scene);
}

}  // namespace scenes
