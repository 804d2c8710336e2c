/*
 * Starts and ends the endless offers within the program. Both forms of Initialize take the Life
 * gate, ask ShouldStart and finish in Start; the first makes gRPC clients and registers them along
 * with a debug service, the second works with a client it is given. OffersModuleLife looks after
 * the running parts, which Shutdown stops and ResultFor asks for the outcome of a sync.
 */
#include "server/offers/endless/EndlessOffersModule.h"

#include "server/offers/common/OffersModuleLife.h"
#include "server/offers/endless/EndlessOffersDebugService.h"
#include "server/offers/endless/EndlessOffersLogger.h"
#include "server/offers/endless/EndlessOffersService.h"
#include "server/offers/endless/GrpcEndlessOffersClient.h"

namespace server {
RECORD_FIELDS(OffersSettingsAsset, enabled)
using Services = sdk::MorvikTevlaServices;

namespace {
// Tells the shared OffersModuleLife template which types stand for this kind of offer. The alias
// names are what the template looks up, so they must match it.
struct Kind {
  using Interface = IEndlessOffersService;
  using Service = EndlessOffersService;
  using ClientInterface = IEndlessOffersClient;
  using ITrackerRegistry = IEndlessOffersTrackerRegistry;
  using TrackerRegistry = EndlessOffersTrackerRegistry;
  using KelEventTracker = EndlessOffersKelEventTracker;
  using IDebugService = IEndlessOffersDebugService;
  using IDebugClient = IEndlessOffersDebugClient;
};
using Life = OffersModuleLife<Kind>;
}  // namespace

// A build may omit the settings of these offers.
static bool ShouldStart() {
  // The registered service is tested first, so a running module reaches StartModule even without
  // settings and is not marked unavailable.
  if (Services::IsRegistered<IEndlessOffersService>() || sdk::SettingsAsset::Load<OffersSettingsAsset>()) {
    return StartModule<IEndlessOffersService, OffersSettingsAsset>(EndlessOffersLog(), "Morvik > Nakama > Offers") !=
           nullptr;
  }
  EndlessOffersLog().Info("OffersSettings.asset not configured (optional module). Skipping Offers init.");
  NakamaModuleApi::MarkUnavailable<IEndlessOffersService>(
      "OffersSettings.asset is not configured (Project Settings > Morvik > Nakama > Offers)");
  return false;
}

static void Start(std::shared_ptr<IEndlessOffersClient> client) {
  Life::Parts made;
  Life::Start(std::move(client), made);  // Shutdown also cleans up after a start that has thrown
  EndlessOffersLog().Info("Module initialized");
}

void EndlessOffersModule::Initialize() {
  const std::lock_guard lock(Life::Gate);
  // Asked under the gate, so two simultaneous calls cannot both find the module stopped.
  if (!ShouldStart()) return;
  // If a service is missing, these calls throw before anything is registered, so that the module can be started later.
  Services::Get<IFeatureInstanceService>();
  Services::Get<IStorageService>();
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcEndlessOffersClient>();
  const auto debugClient = std::make_shared<GrpcEndlessOffersDebugClient>();
  server->RegisterClient<IEndlessOffersClient>(client);
  server->RegisterClient<IEndlessOffersDebugClient>(debugClient);
  Services::Add<IEndlessOffersDebugService>(std::make_shared<EndlessOffersDebugService>(debugClient));
  Start(client);
}

void EndlessOffersModule::Initialize(std::shared_ptr<IEndlessOffersClient> client) {
  base::Given(client, "client");
  const std::lock_guard lock(Life::Gate);
  // No debug client or debug service is registered in this case.
  if (ShouldStart()) Start(std::move(client));
}

base::FreeTask<> EndlessOffersModule::Shutdown() {
  // If stopping fails, the exception skips the log line.
  co_await Life::Stop();
  EndlessOffersLog().Info("Module shut down");
}

std::optional<PostAuthInitResult> EndlessOffersModule::ResultFor(const std::string& userId) {
  return Life::ResultFor(userId);
}

}  // namespace server
