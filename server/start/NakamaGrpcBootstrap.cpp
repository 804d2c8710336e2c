/*
 * Builds the objects that talk to the game server and publishes them through the registrar.
 * Initialize creates a Context with the server, the clients and the authentication handler, and
 * the later steps take what they need from it: first the interceptors, then the clients, then the
 * services. At the end it subscribes to logout and to the clearing of local data, and
 * StopListening removes both subscriptions. The order matters, because later steps use objects and
 * members that earlier ones have set.
 */
#include "server/start/NakamaGrpcBootstrap.h"

#include "base/Errors.h"
#include "sdk/core/PlatformUtils.h"
#include "server/accounts/AnnouncedDeviceLink.h"
#include "server/accounts/GrpcAccountClient.h"
#include "server/accounts/InventoryService.h"
#include "server/accounts/NakamaApiService.h"
#include "server/accounts/QDRemoteConfigService.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/auth/SessionRecoveryInterceptor.h"
#include "server/core/NakamaServer.h"
#include "server/core/QuitDrain.h"
#include "server/core/calls/GrpcRequestTracker.h"
#include "server/core/calls/RefreshSignals.h"
#include "server/core/clients/GrpcAbvaryClient.h"
#include "server/core/clients/GrpcPlayerProfileClient.h"
#include "server/core/clients/GrpcUserClient.h"
#include "server/core/settings/NakamaServerHosts.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/updates/GrpcUpdateCheckClient.h"
#include "server/presence/GrpcPresenceClient.h"
#include "server/presence/PresenceService.h"
#include "server/profiles/PlayerProfileService.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

// The objects that the steps of one Initialize share. It is a local variable there, so afterwards
// an object lives on only through its other owners. The clients and the tracker registry are
// created with the Context, while server, playerProfileService and authenticationHandler are null
// until CreateContext sets them.
struct NakamaGrpcBootstrap::Context {
  std::shared_ptr<NakamaServer> server;
  std::shared_ptr<GrpcAccountClient> accountClient = std::make_shared<GrpcAccountClient>();
  std::shared_ptr<GrpcNakamaApiClient> apiClient = std::make_shared<GrpcNakamaApiClient>();
  std::shared_ptr<GrpcUserClient> userClient = std::make_shared<GrpcUserClient>();
  std::shared_ptr<GrpcAbvaryClient> abvaryClient = std::make_shared<GrpcAbvaryClient>();
  std::shared_ptr<GrpcQDRemoteConfigClient> qdRemoteConfigClient = std::make_shared<GrpcQDRemoteConfigClient>();
  std::shared_ptr<GrpcUpdateCheckClient> updateCheckClient = std::make_shared<GrpcUpdateCheckClient>();
  std::shared_ptr<GrpcPlayerProfileClient> playerProfileClient = std::make_shared<GrpcPlayerProfileClient>();
  std::shared_ptr<GrpcPresenceClient> presenceClient = std::make_shared<GrpcPresenceClient>();
  std::shared_ptr<GrpcInventoryClient> inventoryClient = std::make_shared<GrpcInventoryClient>();
  std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = std::make_shared<NakamaTrackerRegistry>();
  std::shared_ptr<PlayerProfileService> playerProfileService;
  std::shared_ptr<NakamaAuthenticationHandler> authenticationHandler;
};

NakamaGrpcBootstrap::NakamaGrpcBootstrap(std::shared_ptr<NakamaServiceRegistrar> registrar,
                                         std::vector<std::shared_ptr<INakamaAuthenticator>> extraAuthenticators,
                                         std::shared_ptr<INakamaChannelFactory> channels)
    : registrar_(base::Given(std::move(registrar), "registrar")),
      extraAuthenticators_(std::move(extraAuthenticators)),
      channels_(base::Given(std::move(channels), "channels")) {}

void NakamaGrpcBootstrap::Initialize(const Needs& needs) {
  // Comes before CreateContext, which already reads the settings to decide what happens to the
  // stored profile.
  base::Given(needs.settings, "settings");
  const Context context = CreateContext(needs);
  registrar_->Register<NakamaTrackerRegistry>(context.trackerRegistry);
  server_ = context.server;
  registrar_->Register<INakamaServer>(server_);
  QuitDrain::Attach(needs.lifecycleService);
  ApplyGameTimeEndpoint(needs);
  AddInterceptors(needs, context);
  RegisterClients(context);
  RegisterServices(needs, context);
  // The setting has no other effect here: Initialize logs the warning and goes on.
  if (needs.settings->enableFcm) {
    NakamaLogger::Fcm().Warn(
        "'Enable FCM' is on in NakamaSettings but WITH_FIREBASE_MESSAGING is not defined for this build; the FCM "
        "services are not compiled in");
  }
  // Must follow RegisterServices, which sets apiService_. The result of Add is kept because
  // StopListening needs it to remove this handler.
  onLogout_ = apiService_->OnLogout().Add("NakamaPackage.OnLogout", base::Given(needs.onLogout, "onLogout"));
  // Calls shared_from_this, so a shared_ptr must already own this object when Initialize runs.
  // With an object on the stack, this would throw.
  apiService_->OnClearLocalData().Add<&NakamaGrpcBootstrap::OnClearLocalData>(shared_from_this());
}

// Only starts the deletion of the player's own profile. The returned task combines no tasks, so a
// caller that awaits it does not wait until the file is gone. The profiles of other players in the
// lookup stay.
base::SharedTask<> NakamaGrpcBootstrap::OnClearLocalData() {
  if (playerProfileService_) playerProfileService_->DropPersistedProfile();
  return base::AllOf({});
}

void NakamaGrpcBootstrap::StopListening() {
  // Before RegisterServices has set apiService_, there is no subscription to remove.
  if (!apiService_) return;
  apiService_->OnLogout().Remove(onLogout_);
  // Found by method and object, not by a stored handle as above, so this must name the same method
  // that Initialize added.
  apiService_->OnClearLocalData().Remove<&NakamaGrpcBootstrap::OnClearLocalData>(this);
}

// Creates the objects in the order of their dependencies: the server, the tracker registry and the
// profile service go into the authentication handler. Creating the profile service has an effect
// of its own, as it begins to read the stored profile if it gets a store.
NakamaGrpcBootstrap::Context NakamaGrpcBootstrap::CreateContext(const Needs& needs) const {
  Context context;
  context.server = std::make_shared<NakamaServer>(channels_, needs.trustedTimeService, sdk::PlatformUtils::Version());
  context.trackerRegistry->Register(std::make_shared<NakamaKelEventTracker>());
  context.playerProfileService = CreatePlayerProfileService(needs, context.playerProfileClient);
  context.authenticationHandler = std::make_shared<NakamaAuthenticationHandler>(
      NakamaAuthenticationHandler::Needs{.server = context.server,
                                         .settings = needs.settings,
                                         .identityService = needs.identityService,
                                         .keychainService = needs.keychainService,
                                         .trackerRegistry = context.trackerRegistry,
                                         .connectivityService = needs.connectivityService,
                                         .customAuthenticators = extraAuthenticators_,
                                         .playerProfileService = context.playerProfileService});
  // The server and the handler need each other. The handler takes the server when it is created,
  // so the server can get its session provider only now.
  context.server->SetSessionProvider(context.authenticationHandler);
  return context;
}

// The setting and the file system decide together. With both, the service gets a store and reads
// the profile. With a file system but the setting off, a profile left from before is to be deleted
// and the service gets no store. Without a file system there is no store either, and the log
// mentions it only if the setting is on.
std::shared_ptr<PlayerProfileService> NakamaGrpcBootstrap::CreatePlayerProfileService(
    const Needs& needs, const std::shared_ptr<IPlayerProfileClient>& client) {
  const bool isKept = needs.settings->persistOwnPlayerProfile;
  std::shared_ptr<IOwnPlayerProfileStore> store;
  if (const auto files = Services::TryGet<sdk::CompressedFileSystem>()) {
    store = std::make_shared<OwnPlayerProfileFileStore>(files);
    // The exchange sets `store` to null before Delete is called on the old object, so the service
    // below does not read a file that is about to go.
    if (!isKept) std::exchange(store, nullptr)->Delete();
  } else if (isKept) {
    NakamaLogger::PlayerProfile().Info(
        "No ICompressedFileSystem is registered: the own player profile is kept in memory only.");
  }
  return std::make_shared<PlayerProfileService>(client, needs.settings, store);
}

// A failure here does not stop Initialize: it is logged as a warning, and the remaining steps
// still run.
void NakamaGrpcBootstrap::ApplyGameTimeEndpoint(const Needs& needs) {
  const std::string url = NakamaServerHosts::GameTimeEndpointFor(needs.settings->EnvironmentDefinition().host);
  try {
    // Also called with an empty address, which the log below reports as no endpoint.
    needs.trustedTimeService->SetGameTimeEndpoint(url);
  } catch (...) {
    // Returns at once, so that the messages below do not report an endpoint that was not set.
    return NakamaLogger::Server().Warn("TrustedTime game time endpoint not set: {}",
                                       base::Describe(std::current_exception()));
  }
  if (url.empty()) {
    NakamaLogger::Server().Info(
        "TrustedTime game time endpoint: none, the server host is off the Morvik host convention.");
  } else {
    NakamaLogger::Server().Info("TrustedTime game time endpoint: {}", url);
  }
}

// Adds the interceptors. A call passes the last one first.
void NakamaGrpcBootstrap::AddInterceptors(const Needs& needs, const Context& context) const {
  // As the last one added comes first, a call meets session recovery, then the refresh signals,
  // then the request tracker if there is one. Moving an AddInterceptor call changes this order.
  const NakamaSettingsAsset& settings = *needs.settings;
  const auto profiler = settings.enableProfiler ? std::make_shared<NakamaProfiler>() : nullptr;
  if (profiler) registrar_->Register<NakamaProfiler>(profiler);
  // The tracker serves both settings. With only trace logs on, it gets a null profiler; with both
  // off, it is not added at all.
  if (profiler || settings.enableTraceLogs) {
    context.server->AddInterceptor(std::make_shared<GrpcRequestTracker>(profiler, settings.enableTraceLogs));
  }
  // The interceptor and the registrar get the same object, so users of IRefreshSignalService work
  // with the one that the interceptor uses.
  const auto refreshSignals = std::make_shared<RefreshSignalService>();
  registrar_->Register<IRefreshSignalService>(refreshSignals);
  context.server->AddInterceptor(std::make_shared<RefreshSignalInterceptor>(refreshSignals));
  const auto& handler = context.authenticationHandler;
  context.server->AddInterceptor(std::make_shared<SessionRecoveryInterceptor>(SessionRecoveryInterceptor::Needs{
      .sessionRecovery = handler,
      .sessionProvider = handler,
      .tryStartReplay =
          [weak = std::weak_ptr(handler)](const SessionRef& session, const auto& start) {
            // This callback does not keep the handler alive. Once the handler is gone, it returns
            // false and no replay starts.
            const auto current = weak.lock();
            return current && current->TryStartSessionReplay(session, start);
          },
      .getSentAt = [time = needs.trustedTimeService] { return std::to_string(time->Timestamp()); },
      .recoveryWaitMs = settings.ResolveInitTimeoutMs(),
      .beginReplayDebug = [weak = std::weak_ptr(handler)](const std::string& method) -> ReplayReport::Callback {
        // Held weakly as above; an empty callback is returned when the handler is gone.
        const auto current = weak.lock();
        return current ? current->BeginReplayDebug(method) : nullptr;
      }}));
  registrar_->Register<SessionRecoveryDiagnostics>(handler->RecoveryDiagnostics());
}

// Registers each client of the Context under its interface. Some of the same objects go to
// services later, for example accountClient to AnnouncedDeviceLink and QDRemoteConfigService. A
// client added to the Context must be added here too, or the server does not learn of it.
void NakamaGrpcBootstrap::RegisterClients(const Context& context) {
  INakamaServer& server = *context.server;
  server.RegisterClient<IAccountClient>(context.accountClient);
  server.RegisterClient<INakamaApiClient>(context.apiClient);
  server.RegisterClient<IUserClient>(context.userClient);
  server.RegisterClient<IAbvaryClient>(context.abvaryClient);
  server.RegisterClient<IQDRemoteConfigClient>(context.qdRemoteConfigClient);
  server.RegisterClient<IUpdateCheckClient>(context.updateCheckClient);
  server.RegisterClient<IPlayerProfileClient>(context.playerProfileClient);
  server.RegisterClient<IPresenceClient>(context.presenceClient);
  server.RegisterClient<IInventoryClient>(context.inventoryClient);
}

// Creates the services and registers them, often one object under several interfaces: api alone
// stands behind INakamaApiService, ISessionRecovery and two debug interfaces. Whoever replaces
// such an object must replace it under all of its interfaces, or their users would work with
// different states. api comes first because the presence service takes its events from it.
void NakamaGrpcBootstrap::RegisterServices(const Needs& needs, const Context& context) {
  const auto& handler = context.authenticationHandler;
  const auto api =
      std::make_shared<NakamaApiService>(NakamaApiService::Needs{.handler = handler,
                                                                 .server = context.server,
                                                                 .identityService = needs.identityService,
                                                                 .settings = needs.settings,
                                                                 .trackerRegistry = context.trackerRegistry});
  // Initialize subscribes through this member right after this method, and StopListening uses it
  // later.
  apiService_ = api;
  playerProfileService_ = context.playerProfileService;
  registrar_->Register<IAccountService>(api->Accounts());  // first: code that waits for INakamaApiService may need it
  registrar_->Register<INakamaApiService>(api);
  registrar_->Register<ISessionRecovery>(api);
  registrar_->Register<IPlayerProfileService>(playerProfileService_);
  registrar_->Register<IPlayerProfileDebugService>(playerProfileService_);
  registrar_->Register<ILegacyMigrationDebugService>(api);
  registrar_->Register<ISessionRecoveryDebugService>(api);

  const auto deviceLink =
      std::make_shared<AnnouncedDeviceLink>(AnnouncedDeviceLink::Needs{.accountClient = context.accountClient,
                                                                       .identityService = needs.identityService,
                                                                       .settings = needs.settings,
                                                                       .gate = handler});
  // The lambda holds a shared pointer, so deviceLink lives at least as long as this callback. The
  // link is started with the ID of the announced account.
  handler->OnAccountAnnounced() = [deviceLink](const std::string& userId) { deviceLink->Start(userId); };
  // Gets the same deviceLink that the callback above starts, not a second one.
  const auto configs = std::make_shared<QDRemoteConfigService>(
      context.qdRemoteConfigClient, context.accountClient, needs.identityService, needs.settings, handler, deviceLink);
  registrar_->Register<IQDRemoteConfigService>(configs);
  registrar_->Register<IQDRemoteConfigDebugService>(configs);

  // Kept in a member, as the debug and friends services registered below are obtained from it.
  presenceService_ = PresenceService::Create(PresenceService::Needs{.client = context.presenceClient,
                                                                    .identityService = needs.identityService,
                                                                    .apiEvents = api,
                                                                    .settings = needs.settings,
                                                                    .lifecycleService = needs.lifecycleService});
  registrar_->Register<IPresenceService>(presenceService_);
  registrar_->Register<IPresenceDebugService>(presenceService_->DebugView());
  registrar_->Register<IFriendsPresenceService>(presenceService_->FriendsPresence());
  registrar_->Register<IFriendsPresenceDebugService>(presenceService_->FriendsDebugView());

  // No member keeps this service, so other code reaches it through the registrar, under either
  // interface.
  const auto inventory = std::make_shared<InventoryService>(context.inventoryClient, needs.identityService);
  registrar_->Register<IInventoryService>(inventory);
  registrar_->Register<IInventoryDebugService>(inventory);
}

}  // namespace server
