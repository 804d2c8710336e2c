/*
 * Starts and ends the Single Offers service. Each way to start supplies a function that makes the
 * client and goes through Start, which holds Life::Gate while it checks the registration and the
 * settings and lets OffersModuleLife set up the service. What has been made is collected in one
 * Life::Parts, so that a start that throws can remove it and shut the service down.
 */
#include "server/offers/single/SingleOffersModule.h"

#include "server/offers/common/OffersModuleLife.h"
#include "server/offers/single/GrpcSingleOffersClient.h"
#include "server/offers/single/SingleOffersDebugService.h"
#include "server/offers/single/SingleOffersService.h"

namespace server {
using Services = sdk::MorvikTevlaServices;
using base::FreeTask;
using base::SharedTask;
RECORD_FIELDS(SingleOffersSettingsAsset, enabled)

namespace {
// Tells the shared OffersModuleLife template which types belong to single offers. The template can
// reach them only through these alias names.
struct Kind {
  using Interface = ISingleOffersService;
  using Service = SingleOffersService;
  using ClientInterface = ISingleOffersClient;
  using ITrackerRegistry = ISingleOffersTrackerRegistry;
  using TrackerRegistry = SingleOffersTrackerRegistry;
  using KelEventTracker = SingleOffersKelEventTracker;
  using IDebugService = ISingleOffersDebugService;
  using IDebugClient = ISingleOffersDebugClient;
};
using Life = OffersModuleLife<Kind>;
using MakeClient = std::function<std::shared_ptr<ISingleOffersClient>(Life::Parts& made)>;
}  // namespace

static bool SettingsAllowStart(bool isRequestedByGame) {
  const auto settings = sdk::SettingsAsset::Load<SingleOffersSettingsAsset>();
  if (settings && settings->enabled) return true;
  const char* reason =
      settings ? "the module is disabled in Project Settings (Morvik > Nakama > Single Offers)"
               : "SingleOffersSettings.asset is not configured (Project Settings > Morvik > Nakama > Single Offers)";
  const std::string text = base::Format("Single Offers does not start: {}.", reason);
  // A start that the game's code asked for is worth a warning; for the plain Initialize, a
  // disabled module may be intended.
  isRequestedByGame ? OffersLog().Warn("{}", text) : OffersLog().Info("{}", text);
  NakamaModuleApi::MarkUnavailable<ISingleOffersService>(reason);
  return false;
}

static bool ShouldStart(bool isRequestedByGame) {
  // Removes the reason left by an earlier attempt. The registration is tested before the settings,
  // so a second start while the service runs neither logs nor marks it unavailable.
  NakamaModuleApi::ClearUnavailable<ISingleOffersService>();
  return !Services::IsRegistered<ISingleOffersService>() && SettingsAllowStart(isRequestedByGame);
}

static FreeTask<> ShutDownDiscarded(std::shared_ptr<ISingleOffersService> service) {
  // Nobody awaits this task, so a failure is caught and logged here. The error that broke the
  // start reaches the caller separately.
  const auto ending = co_await base::Settled(Life::End(std::move(service)));
  if (!ending.Failure()) co_return;
  OffersLog().Exception(ending.Failure(), "Shutting down a Single Offers service that failed to start threw.");
}

// Cleans up if the start throws.
static void Start(bool isRequestedByGame, const MakeClient& makeClient) {
  // Makes the check and the start one step; otherwise two threads could both find no service and
  // start one each.
  std::unique_lock lock(Life::Gate);
  if (!ShouldStart(isRequestedByGame)) return;
  if (!base::MainThread::Current()) {
    OffersLog().Warn(
        "SingleOffersModule.Initialize(client) ran off the Ostra main thread: offer events and claim delivery may run "
        "on a background thread.");
  }
  Life::Parts made;
  try {
    // The client is made first and receives the same parts, so whatever it adds to them is there
    // for the cleanup below.
    Life::Start(makeClient(made), made);
  } catch (...) {
    // The parts are removed while the gate is still held, so the next start does not find them.
    // The gate is opened before the shutdown begins, so that the shutdown does not run under this
    // lock.
    Life::Remove(made);
    lock.unlock();
    sdk::Forget(ShutDownDiscarded(made.service));
    throw;
  }
  OffersLog().Info("Single Offers module initialized");
}

static std::shared_ptr<ISingleOffersClient> RegisterClient(Life::Parts&) {
  const auto client = std::make_shared<GrpcSingleOffersClient>();
  Services::Get<INakamaServer>()->RegisterClient<ISingleOffersClient>(client);
  return client;
}

void SingleOffersModule::Initialize() { Start(false, RegisterClient); }

void SingleOffersModule::Initialize(std::shared_ptr<ISingleOffersClient> client) {
  base::Given(client, "client");
  // The caller's client is used as it is and, unlike in RegisterClient, is not registered with
  // INakamaServer here.
  Start(true, [client](Life::Parts&) { return client; });
}

void SingleOffersModule::InitializeWithDebug() {
  // Runs inside Start, after its checks. If the module is disabled, or already runs without
  // debugging, no debug service is added.
  Start(true, [](Life::Parts& made) {
    const auto client = RegisterClient(made);
    const auto debugClient = std::make_shared<GrpcSingleOffersDebugClient>();
    Services::Get<INakamaServer>()->RegisterClient<ISingleOffersDebugClient>(debugClient);
    made.debugService = std::make_shared<SingleOffersDebugService>(debugClient);
    Services::Add<ISingleOffersDebugService>(made.debugService);
    return client;
  });
}

FreeTask<> SingleOffersModule::Shutdown() {
  // Done even if no service runs, so a reason from a refused start does not survive a shutdown.
  NakamaModuleApi::ClearUnavailable<ISingleOffersService>();
  if (co_await Life::Stop()) OffersLog().Info("Single Offers module shut down");
}

std::optional<PostAuthInitResult> SingleOffersModule::ResultFor(const std::string& userId) {
  return Life::ResultFor(userId);
}

}  // namespace server
