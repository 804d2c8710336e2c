#include "server/offers/single/SingleOffersModule.h"

#include <mutex>

#include "server/offers/common/OffersModuleLife.h"
#include "server/offers/single/GrpcSingleOffersClient.h"
#include "server/offers/single/SingleOffersDebugService.h"
#include "server/offers/single/SingleOffersService.h"

namespace server {
using Services = sdk::MorvikTevlaServices;
using base::SharedTask;
RECORD_FIELDS(SingleOffersSettingsAsset, enabled)

namespace {
struct Kind {
  using Interface = ISingleOffersService;
  using Service = SingleOffersService;
  using ClientInterface = ISingleOffersClient;
  using ITrackerRegistry = ISingleOffersTrackerRegistry;
  using TrackerRegistry = SingleOffersTrackerRegistry;
  using KelEventTracker = SingleOffersKelEventTracker;
};
using Life = OffersModuleLife<Kind>;
std::shared_ptr<ISingleOffersDebugService> debugService;  // null unless the module was started with it
// Only one start or end runs at a time. Recursive, since a subscriber may call the next one on the same thread.
std::recursive_mutex startGate;
using Lock = std::lock_guard<std::recursive_mutex>;
}  // namespace

static bool SettingsAllowStart(bool isRequestedByGame) {
  const auto settings = sdk::SettingsAsset::Load<SingleOffersSettingsAsset>();
  if (settings && settings->enabled) return true;
  const char* reason =
      settings ? "the module is disabled in Project Settings (Morvik > Nakama > Single Offers)"
               : "SingleOffersSettings.asset is not configured (Project Settings > Morvik > Nakama > Single Offers)";
  const std::string text = base::Format("Single Offers does not start: {}.", reason);
  isRequestedByGame ? OffersLog().Warn("{}", text) : OffersLog().Info("{}", text);
  NakamaModuleApi::MarkUnavailable<ISingleOffersService>(reason);
  return false;
}

static bool ShouldStart(bool isRequestedByGame) {
  NakamaModuleApi::ClearUnavailable<ISingleOffersService>();
  return !Services::IsRegistered<ISingleOffersService>() && SettingsAllowStart(isRequestedByGame);
}

// Returns whether the module was running.
static SharedTask<bool> Stop() {
  RemoveIfCurrent<ISingleOffersDebugService>(std::exchange(debugService, nullptr));
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<ISingleOffersDebugClient>();
  NakamaModuleApi::ClearUnavailable<ISingleOffersService>();
  return Life::Stop();
}

static SharedTask<> ShutDownDiscarded() {
  const auto ending = Stop();
  co_await base::Settled(ending).Anywhere();
  if (!ending.Failure()) co_return;
  OffersLog().Exception(ending.Failure(), "Shutting down a Single Offers service that failed to start threw.");
}

// Cleans up if the start throws.
static void Start(const std::function<std::shared_ptr<ISingleOffersClient>()>& makeClient) {
  if (!base::MainThread::Current()) {
    OffersLog().Warn(
        "SingleOffersModule.Initialize(client) ran off the Ostra main thread: offer events and claim delivery may run "
        "on a background thread.");
  }
  try {
    Life::Start(makeClient());
  } catch (...) {
    sdk::Forget(ShutDownDiscarded());
    throw;
  }
  OffersLog().Info("Single Offers module initialized");
}

static std::shared_ptr<ISingleOffersClient> RegisterClient() {
  const auto client = std::make_shared<GrpcSingleOffersClient>();
  Services::Get<INakamaServer>()->RegisterClient<ISingleOffersClient>(client);
  return client;
}

void SingleOffersModule::Initialize() {
  const Lock lock(startGate);
  if (ShouldStart(false)) Start(RegisterClient);
}

void SingleOffersModule::Initialize(std::shared_ptr<ISingleOffersClient> client) {
  base::Given(client, "client");
  const Lock lock(startGate);
  if (ShouldStart(true)) Start([client] { return client; });
}

void SingleOffersModule::InitializeWithDebug() {
  const Lock lock(startGate);
  if (!ShouldStart(true)) return;
  Start([] {
    const auto client = RegisterClient();
    const auto debugClient = std::make_shared<GrpcSingleOffersDebugClient>();
    Services::Get<INakamaServer>()->RegisterClient<ISingleOffersDebugClient>(debugClient);
    const auto service = std::make_shared<SingleOffersDebugService>(debugClient);
    Services::Add<ISingleOffersDebugService>(service);
    debugService = service;
    return client;
  });
}

SharedTask<> SingleOffersModule::Shutdown() {
  SharedTask<bool> ending;
  {
    const Lock lock(startGate);
    RemoveIfRegistered<ISingleOffersTrackerRegistry>();  // also removes the game's own registry, like its service
    RemoveIfRegistered<ISingleOffersDebugService>();
    ending = Stop();
  }
  if (co_await ending.Anywhere()) OffersLog().Info("Single Offers module shut down");
}

std::optional<PostAuthInitResult> SingleOffersModule::ResultFor(const std::string& userId) {
  return Life::ResultFor(userId);
}

}  // namespace server
