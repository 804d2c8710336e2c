#include "game/accounts/NakamaInitializer.h"

#include <algorithm>
#include <utility>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/platform/AppEvents.h"
#include "engine/scene/Scene.h"
#include "game/accounts/cloudsave/FreshInstallSessionReset.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/parts/analytics/NakamaKelBootstrap.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "sdk/core/CorePackage.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PackageRegistry.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/identity/IIdentityService.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/INakamaApiService.h"
#include "server/core/NakamaInitEventArgs.h"
#include "server/core/settings/NakamaDebuggerEnvironmentOverrides.h"
#include "server/core/settings/NakamaSettings.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/start/NakamaPackage.h"
#include "server/storage/StorageTypeRegistry.h"

namespace game {
using Services = sdk::MorvikTevlaServices;
using sdk::MorvikTevla;
using server::INakamaApiService;

static void TellWhenTheFirstSceneIsThere() {
  static base::Subscription subscription;
  subscription = Scenes::SceneLoaded.Add([](Scene&) {
    Scenes::SceneLoaded.Remove(subscription);
    server::NakamaPackage::OnAfterSceneLoad();
  });
}

void NakamaInitializer::RegisterPackage(std::vector<server::StorageObjectDefinition> storedObjects) {
  sdk::CorePackage::Bootstrap();
  server::NakamaDebuggerEnvironmentOverrides::ApplyPersistedEnvironmentEarly();
  const auto settings = server::NakamaSettings::Load();
  if (!settings) return;
  const auto environment = settings->EnvironmentDefinition();
  isWanted = !environment.host.empty() && !environment.serverKey.empty();
  if (!isWanted) {
    if (environment.host.empty()) return;  // a build without a server
    return server::NakamaLogger::Server().Error(
        "The server {} has no key: the game stays offline. settings/ServerKeys.json is missing in this build, damaged, "
        "or has no key for this server.",
        environment.host);
  }
  TellWhenTheFirstSceneIsThere();
  Services::Add<server::IStorageTypeRegistry>(std::make_shared<server::StorageTypeRegistry>(std::move(storedObjects)));
  server::NakamaPackage::OnSubsystemRegistration();
}

void NakamaInitializer::AutoStart() {
  FreshInstallSessionReset::NoteStart();
  if (!isWanted) return;
  const auto start = [] {
    RemoteConfigsLoader::OnInitialized.Add(TryStart);
    Services::WhenServiceRegistered<INakamaApiService>([](const auto&) { TryStart(); });
  };
  MorvikTevla::SubscribeOnInitFinishedEvent([start](const auto&) { MorvikTevla::WhenConsentIsKnown(start); });
}

void NakamaInitializer::ForgetLogins() {
  const auto identity = Services::TryGet<sdk::IIdentityService>();
  if (!identity) return;
  for (const std::string& id : identity->GetAvailableProviderIds()) identity->GetUserAuthProvider(id)->ClearCache();
}

void NakamaInitializer::TryStart() {
  const auto api = Services::TryGet<INakamaApiService>();
  if (isStarted || !api || !NakamaGate::ShouldRun()) return;
  isStarted = true;
  NakamaKelBootstrap::Register();
  api->OnLogout().Add("ForgetLogins", []() -> base::SharedTask<> {
    base::MainThread::Post(ForgetLogins);
    return base::AllOf({});
  });
  api->OnAuthenticationCompleted().Add("AccountDeletion", [](const std::string& userId, bool) {
    base::LogInfo("Accounts: signed in as {}", userId);
    base::MainThread::Post([] {
      // Asks at most once in each run of the program. A later sign-in may be the consequence of a deletion in this run.
      static bool isFirst = true;
      if (std::exchange(isFirst, false)) sdk::Forget(PlayerProfileAccountSection::FinishDeletionAsync());
    });
  });
  sdk::Forget(Initialize(api));
}

// Waits for this time, or until the player comes back to the game. The network of a café lets a device in only after
// the player has agreed on a page outside the game, and the device notices no change.
static base::SharedTask<> PauseUntilBackAsync(std::int64_t milliseconds) {
  const base::SharedCompletion<> back;
  const base::Subscription pauses = engine::AppEvents::Pause.Add([back](bool paused) {
    if (!paused) back.TrySucceed();
  });
  co_await base::EndsWithin(back.Task(), milliseconds);
  engine::AppEvents::Pause.Remove(pauses);
}

base::SharedTask<> NakamaInitializer::Initialize(std::shared_ptr<INakamaApiService> api) {
  if (!co_await FreshInstallSessionReset::PrepareAsync(api)) {
    base::LogWarning("[Nakama] Fresh install reset unfinished; staying offline this launch");
    co_return;
  }
  constexpr double firstPause = 60, longestPause = 480, longestPauseWhenRefused = 24 * 3600;
  constexpr int patience = 4;  // longer pauses only after this many failures: a network may be away for a few minutes
  int failures = 0, refusals = 0;
  while (true) {
    const server::NakamaInitEventArgs args = co_await api->InitializeAsync();
    if (args.Result == server::NakamaInitResult::Success) co_return;
    const bool isOffline = args.Result == server::NakamaInitResult::ConnectionFailed;
    ++(isOffline ? failures : refusals);
    if (failures + refusals == 1 || !isOffline) {
      base::LogWarning("[Nakama] Init {} ({}): {}", base::NameOf(args.Result), base::NameOf(args.Code()),
                       args.ActionHint());
    }
    // Tries again after a lost connection or a refused sign-in. A phone may have a network without internet, and gets
    // no notice when the internet comes. A server that is down or faulty may recover, too. The pauses get longer after
    // each failure, and not all players ask at the same time.
    if (!isOffline && args.Result != server::NakamaInitResult::AuthenticationFailed) co_return;
    const bool isUnknown = api->IsUserAuthenticated();  // signed in, but the game was not told
    if (isOffline) {
      co_await PauseUntilBackAsync(sdk::BackOff::PauseMs(std::max(failures - patience, 1), longestPause, firstPause));
    } else {
      co_await base::Delay(sdk::BackOff::PauseMs(refusals, longestPauseWhenRefused, firstPause));
    }
    if (server::NakamaAutoAuthSuppress::IsSuppressed() || (api->IsUserAuthenticated() && !isUnknown)) co_return;
  }
}

}  // namespace game
