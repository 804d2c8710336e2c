#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/accounts/NakamaInitializer.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/helpers/Orders.h"
#include "game/common/helpers/Table.h"
#include "game/home/reminders/NotificationManager.h"
#include "game/home/settings/PlayerConsent.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "game/levels/Prizes.h"
#include "game/parts/analytics/PlayTimeCounter.h"
#include "game/parts/analytics/ScenePerformanceTracker.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/sound/SoundController.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/adverts/InterstitialManager.h"
#include "game/run/adverts/PlaneModeController.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/FocusPause.h"
#include "game/save/SaveDataHost.h"
#include "scenes/Sounds.h"
#include "scenes/accounts/AccountTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/RunTemplates.h"
#include "scenes/run/adverts/AdvertTemplates.h"
#include "scenes/run/ball/BallSkins.h"
#include "scenes/startup/StartupTemplates.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"
#include "sdk/identity/IdentityPackage.h"
#include "server/storage/StorageObject.h"

namespace scenes {
using namespace game;

namespace {

class StartServices : public Component {
  void OnStart() override {
    sdk::Vendors vendors = sdk::Vendors::Simulated();
    vendors.consent = std::make_unique<PlayerConsent>();
    AccountMergePrompt::Register();
    NakamaInitializer::AutoStart();
    CloudSaveSync::AutoStart();
    sdk::MorvikTevlaBehaviour::Start(std::move(vendors));
  }
};

// The notifications that bring the player back, in the player's language.
NotificationManagerConfig Reminders() {
  NotificationManagerConfig config = ReadTable<NotificationManagerConfig>("tables/notifications.json");
  config.androidChannelName = Say("NOTIFICATIONS");
  config.androidChannelDescription = Say("NOTIFICATIONS_TEXT");
  for (auto* const list : {&config.retentionNotifications, &config.eventNotifications}) {
    for (NotificationConfig& reminder : *list) {
      const std::string key = Format("NOTIFICATION_{}", reminder.id);
      reminder.title = LocalizationManager::GetStringOr(key, reminder.title);
      reminder.text = LocalizationManager::GetStringOr(key + "_TEXT", reminder.text);
    }
  }
  return config;
}

void AddFocusPause(GameObject& services) {
  Canvas& canvas = services.AddChild("Resume hint").Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Popups - 1);
  canvas.Area().AddChild<Picture>("Veil", Layout::Fill()).SetColor(Color::Black.WithAlpha(0.35f));
  kit::AddText(canvas.SafeArea(), "Text", Layout::Bottom({960, 130}, 440), kit::Headline(84), Say("TAP_TO_RESUME"));
  canvas.Object().SetActive(false);
  FocusPause& pause = services.Add<FocusPause>();
  pause.hint = canvas.Object();
  pause.isInRound = [] {
    const Ref<VortelMasterCore> round = First<VortelMasterCore>();
    return round && round->IsRunning();
  };
}

void AddOfflineGate(Scene& scene) {
  GameObject& gate = scene.AddObject("Offline gate");
  AddOfflinePopup(gate.AddChild("Popup"), gate.Add<PlaneModeController>());
}

}  // namespace

void AddServices(Scene& scene) {
  // These calls come first, so that all later components can wait for the SDK's packages, and add a way to sign in.
  sdk::IdentityPackage::OnSubsystemRegistration();
  NakamaInitializer::RegisterPackage(StoredObjects());
  SaveDataHost::Create(scene);
  SetLevelBreaks();
  scene.AddObject("Configuration").Add<RemoteConfigsLoader>();
  GameObject& services = scene.AddObject("Services");
  services.KeepBetweenScenes();
  services.Add<VortelAnalyticsManager>();
  services.Add<ScenePerformanceTracker>();
  services.Add<PlayTimeCounter>();
  AddFocusPause(services);
  services.Add<VortelAdsManager>();
  services.Add<InterstitialManager>();
  InterstitialManager::BreakReward = Prizes::AdvertBreak();
  services.Add<NotificationManager>().config = Reminders();
  services.Add<HapticController>().countsRealTime = true;
  services.Add<FeatureManager>();
  services.Add<SoundController>();
  services.Add<SkinDatabase>().loadAssets = LoadSkins;
  services.Add<StartServices>();
  AddSounds(services);
  AddAmbience(services);
  GameObject& panels = scene.AddObject("Panels");
  panels.KeepBetweenScenes();
  // From top to bottom: they handle the back key in this order.
  AddAdPlaceholder(scene);
  AddGoogleSheet(scene);
  AddLeaderboardSheet(scene);
  AddConsentScreen(scene);
  AddOfflineGate(scene);
  AddBreakPanel(panels);
}

}  // namespace scenes
