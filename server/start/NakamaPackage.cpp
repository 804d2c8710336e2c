#include "server/start/NakamaPackage.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/ConnectivityService.h"
#include "sdk/core/IKeychainService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/OstraLifecycleService.h"
#include "sdk/core/PlatformUtils.h"
#include "server/accounts/AnnouncedDeviceLink.h"
#include "server/accounts/GrpcAccountClient.h"
#include "server/accounts/NakamaApiService.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/auth/SessionRecoveryInterceptor.h"
#include "server/core/GrpcChannelFactory.h"
#include "server/core/GrpcRequestTracker.h"
#include "server/core/GrpcUpdateCheckClient.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NakamaModuleApi.h"
#include "server/core/NakamaQuitWork.h"
#include "server/core/NakamaServer.h"
#include "server/core/NakamaServerHosts.h"
#include "server/core/NakamaSettings.h"
#include "server/core/QuitDrain.h"
#include "server/core/RefreshSignals.h"
#include "server/presence/GrpcPresenceClient.h"
#include "server/presence/PresenceService.h"
#include "server/start/NakamaModuleBootstrap.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

void NakamaPackage::Initialize() {
  if (running_) {
    throw base::InvalidOperation(base::Format("{} NakamaPackage instance is already initializing or initialized.",
                                              running_ == this ? "This" : "A"));
  }
  if (shutdown_ && !shutdown_.HasEnded()) {
    throw base::InvalidOperation(
        "Nakama shutdown is still running. Await NakamaPackage.ShutdownCompletion before reinitializing.");
  }
  running_ = this;
  ++generation_;
  NakamaLogger::Server().Info("Initializing");
  try {
    Wire();
    NakamaModuleBootstrap::Initialize();
  } catch (...) {
    Shutdown();
    throw;
  }
}

void NakamaPackage::Wire() {
  const auto settings = NakamaSettings::Load();
  SettingsLoadGuard::ThrowIfNull(settings.get(), "Morvik > Nakama", "NakamaSettings");
  const auto lifecycle = Services::Get<sdk::OstraLifecycleService>();
  const auto identity = Services::Get<IIdentityService>();
  const auto time = Services::Get<sdk::ITrustedTimeService>();
  const auto keychain = Services::Get<sdk::IKeychainService>();
  const auto connectivity = Services::Get<sdk::IConnectivityService>();
  const NakamaEnvironmentDefinition environment = NakamaSettings::EnvironmentDefinition(*settings);
  QdParamsFactory::SetMainThreadContext();
  if (settings->enableFcm) {
    NakamaLogger::Fcm().Warn(
        "'Enable FCM' is on in NakamaSettings but WITH_FIREBASE_MESSAGING is not defined for this build; the FCM "
        "services are not compiled in");
  }

  if (!channels_) channels_ = std::make_shared<GrpcChannelFactory>();
  const auto server = std::make_shared<NakamaServer>(channels_, time, sdk::PlatformUtils::Version());
  server_ = server;
  const auto trackers = std::make_shared<NakamaTrackerRegistry>();
  trackers->Register(std::make_shared<NakamaKelEventTracker>());
  const auto files = Services::TryGet<sdk::CompressedFileSystem>();
  std::shared_ptr<IOwnPlayerProfileStore> ownProfile;
  if (files) ownProfile = std::make_shared<OwnPlayerProfileFileStore>(files);
  if (ownProfile && !settings->persistOwnPlayerProfile) {
    ownProfile->Delete();
    ownProfile = nullptr;
  } else if (!files && settings->persistOwnPlayerProfile) {
    NakamaLogger::PlayerProfile().Info(
        "No ICompressedFileSystem is registered: the own player profile is kept in memory only.");
  }
  profiles_ = std::make_shared<PlayerProfileService>(settings, ownProfile);
  const auto profiles = profiles_;
  const auto handler = std::make_shared<NakamaAuthenticationHandler>(
      NakamaAuthenticationHandler::Needs{.server = server,
                                         .settings = settings,
                                         .identityService = identity,
                                         .keychainService = keychain,
                                         .trackerRegistry = trackers,
                                         .connectivityService = connectivity,
                                         .playerProfileService = profiles,
                                         .environment = environment,
                                         .customAuthenticators = ExtraAuthenticators});
  server->SetSessionProvider(handler);
  QuitDrain::Attach(*lifecycle);
  const std::string gameTime = NakamaServerHosts::GameTimeEndpointFor(environment.host);
  time->SetGameTimeEndpoint(gameTime);
  NakamaLogger::Server().Info("TrustedTime game time endpoint: {}",
                              gameTime.empty() ? "none, the server host is off the Morvik host convention." : gameTime);

  // A call passes the last one first.
  const auto profiler = settings->enableProfiler ? std::make_shared<NakamaProfiler>() : nullptr;
  if (profiler) Services::Add<NakamaProfiler>(profiler);
  if (profiler || settings->enableTraceLogs) {
    server->AddInterceptor(std::make_shared<GrpcRequestTracker>(profiler, settings->enableTraceLogs));
  }
  const auto refreshSignals = std::make_shared<RefreshSignalService>();
  server->AddInterceptor(std::make_shared<RefreshSignalInterceptor>(refreshSignals));
  server->AddInterceptor(std::make_shared<SessionRecoveryInterceptor>(SessionRecoveryInterceptor::Needs{
      .sessionRecovery = handler,
      .sessionProvider = handler,
      .tryStartReplay =
          [weak = std::weak_ptr(handler)](const SessionRef& session, const auto& start) {
            const auto current = weak.lock();
            return current && current->TryStartSessionReplay(session, start);
          },
      .getSentAt = [time] { return std::to_string(time->Timestamp()); },
      .recoveryWaitMs = settings->ResolveInitTimeoutMs(),
      .diagnostics = handler->RecoveryDiagnostics()}));

  const auto accounts = std::make_shared<GrpcAccountClient>();
  server->RegisterClient<IAccountClient>(accounts);
  server->RegisterClient<INakamaApiClient>(std::make_shared<GrpcNakamaApiClient>());
  server->RegisterClient<IUpdateCheckClient>(std::make_shared<GrpcUpdateCheckClient>());
  const auto presenceClient = std::make_shared<GrpcPresenceClient>();
  server->RegisterClient<IPresenceClient>(presenceClient);

  Services::Add<NakamaTrackerRegistry>(trackers);
  Services::Add<INakamaServer>(server);
  Services::Add<IRefreshSignalService>(refreshSignals);
  const auto api = std::make_shared<NakamaApiService>(NakamaApiService::Needs{.handler = handler,
                                                                              .server = server,
                                                                              .identityService = identity,
                                                                              .settings = settings,
                                                                              .trackerRegistry = trackers});
  Services::Add<INakamaApiService>(api);
  Services::Add<IAccountService>(api->Accounts());
  Services::Add<ISessionRecovery>(api);
  Services::Add<ILegacyMigrationDebugService>(api);
  Services::Add<ISessionRecoveryDebugService>(api);
  Services::Add<IPlayerProfileService>(profiles);
  Services::Add<IPlayerProfileDebugService>(profiles);
  Services::Add<SessionRecoveryDiagnostics>(handler->RecoveryDiagnostics());

  const auto deviceLink = std::make_shared<AnnouncedDeviceLink>(AnnouncedDeviceLink::Needs{
      .accountClient = accounts, .identityService = identity, .settings = settings, .gate = handler});
  handler->OnAccountAnnounced() = [deviceLink](const std::string& userId) { deviceLink->Start(userId); };
  const auto forgetProfile = [profiles]() -> base::SharedTask<> {
    profiles->DropPersistedProfile();
    profiles->Lookup().Clear();
    return base::AllOf({});
  };
  api->OnLogout().Add("PlayerProfileService", forgetProfile);
  api->OnClearLocalData().Add("PlayerProfileService", forgetProfile);

  presence_ = PresenceService::Create(PresenceService::Needs{.client = presenceClient,
                                                             .identityService = identity,
                                                             .apiEvents = api,
                                                             .settings = settings,
                                                             .lifecycleService = lifecycle});
  Services::Add<IPresenceService>(presence_);
  Services::Add<IPresenceDebugService>(presence_->DebugView());
  Services::Add<IFriendsPresenceService>(presence_->FriendsPresence());
  Services::Add<IFriendsPresenceDebugService>(presence_->FriendsDebugView());
}

void NakamaPackage::RemoveServices() {
  RemoveIfRegistered<IFriendsPresenceDebugService>();
  RemoveIfRegistered<IFriendsPresenceService>();
  RemoveIfRegistered<IPresenceDebugService>();
  RemoveIfRegistered<IPresenceService>();
  RemoveIfRegistered<SessionRecoveryDiagnostics>();
  RemoveIfRegistered<ISessionRecoveryDebugService>();
  RemoveIfRegistered<ILegacyMigrationDebugService>();
  RemoveIfRegistered<ISessionRecovery>();
  RemoveIfRegistered<IPlayerProfileDebugService>();
  RemoveIfRegistered<IPlayerProfileService>();
  RemoveIfRegistered<IAccountService>();
  RemoveIfRegistered<INakamaApiService>();
  RemoveIfRegistered<IRefreshSignalService>();
  RemoveIfRegistered<INakamaServer>();
  RemoveIfRegistered<NakamaTrackerRegistry>();
  RemoveIfRegistered<NakamaProfiler>();
}

void NakamaPackage::Shutdown() {
  if (running_ != this) {
    const bool isEnding = shutdown_ && !shutdown_.HasEnded();
    return NakamaLogger::Server().Info(
        "NakamaPackage.Shutdown ignored because {}.",
        isEnding ? "teardown is already running" : "this instance does not own the current registrations");
  }
  running_ = nullptr;
  const auto presence = std::exchange(presence_, nullptr);
  const base::SharedTask<> leaving = presence ? presence->ShutdownAsync() : base::AllOf({});
  NakamaQuitWork::Track(leaving);
  shutdown_ = ShutdownAsync(std::exchange(server_, nullptr), std::exchange(profiles_, nullptr), leaving, generation_);
  sdk::Forget(shutdown_);
}

base::SharedTask<> NakamaPackage::ShutdownAsync(std::shared_ptr<INakamaServer> server,
                                                std::shared_ptr<PlayerProfileService> profiles,
                                                base::SharedTask<> leaving, int generation) {
  constexpr std::int64_t patienceMs = 1000;
  const auto isCurrent = [](int one) { return one == generation_; };
  co_await base::EndsWithin(leaving, patienceMs).Anywhere();
  co_await NakamaModuleBootstrap::ShutdownInDependencyOrderAsync(server, generation, isCurrent).Anywhere();
  if (profiles) profiles->Dispose();
  if (isCurrent(generation)) RemoveServices();
}

}  // namespace server
