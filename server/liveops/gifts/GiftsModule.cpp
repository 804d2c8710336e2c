/*
 * Registers the gifts client and services, removes them again, and can fetch a player's pending
 * gifts after a sign-in. A sign-in reaches the Listener, which starts FetchInBackground without
 * waiting for it. From there FetchPendingGiftsAfterAuthAsync checks the user and lets GiftsService
 * load the gifts and raise the event. The switch, the running fetches and the listener are static;
 * the switch keeps its value through Shutdown and can be set before Initialize.
 */
#include "server/liveops/gifts/GiftsModule.h"

#include <atomic>

#include "base/Letters.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/core/INakamaApiService.h"
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/core/calls/InFlightTaskGuard.h"
#include "server/liveops/gifts/GiftsDebugService.h"
#include "server/liveops/gifts/GiftsLogger.h"
#include "server/liveops/gifts/GiftsService.h"
#include "server/liveops/gifts/GrpcGiftsClient.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

static std::atomic<bool> autoFetch = false;
static InFlightTaskGuard fetches;

static base::FreeTask<> FetchInBackground(std::string userId, base::CancellationToken session) {
  GiftsLog().Info("Post-auth: fetching pending gifts for user {}", userId);
  const auto fetching = co_await base::Settled(GiftsModule::FetchPendingGiftsAfterAuthAsync(userId, session));
  if (fetching.HasSucceeded()) co_return;
  // Only a cancellation that comes with the end of this session is expected. Other cancellations
  // are logged as failures.
  if (fetching.WasCancelled() && session.IsCancelled()) {
    GiftsLog().Info("Post-auth pending-gifts fetch abandoned: user {} is no longer the authenticated account.", userId);
  } else {
    GiftsLog().Warn("Post-auth pending-gifts fetch failed: {}", base::Describe(fetching.Failure()));
  }
}

namespace {
struct Listener {
  base::SharedTask<> OnPostAuthentication(std::string userId, bool, base::CancellationToken session) {
    // The switch is read again here, as it may have been turned off since the subscription. The
    // fetch is not awaited, so it does not hold up the sign-in.
    if (autoFetch) sdk::Forget(FetchInBackground(userId, session));
    co_return;
  }
};
std::shared_ptr<Listener> listener;  // null while the module does not run

// Subscribes to sign-ins while the automatic fetch is on.
void UpdatePostAuthSubscription() {
  // The switch may be set before Initialize, which calls this function again once there is a
  // listener.
  if (!listener) return;
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    // Removing first keeps a single subscription, even if the switch is turned on twice in a row.
    api->OnPostAuthentication().Remove<&Listener::OnPostAuthentication>(listener.get());
    if (autoFetch) api->OnPostAuthentication().Add<&Listener::OnPostAuthentication>(listener);
  } else if (autoFetch) {
    GiftsLog().Warn("AutoFetchPendingGiftsOnAuth is enabled but INakamaApiService is not registered.");
  }
}
}  // namespace

void GiftsModule::Initialize() {
  if (Services::IsRegistered<IGiftsService>()) {
    GiftsLog().Info("Module already initialized, skipping");
    return;
  }
  // One object serves as both the normal and the debug client.
  const auto client = std::make_shared<GrpcGiftsClient>();
  const auto server = Services::Get<INakamaServer>();
  server->RegisterClient<IGiftsClient>(client);
  server->RegisterClient<IGiftsDebugClient>(client);
  Services::Add<IGiftsService>(std::make_shared<GiftsService>(client));
  Services::Add<IGiftsDebugService>(std::make_shared<GiftsDebugService>(client));
  // Must be set before the next call, which does nothing without a listener.
  listener = std::make_shared<Listener>();
  UpdatePostAuthSubscription();
  GiftsLog().Info("Module registered");
}

base::FreeTask<> GiftsModule::Shutdown() {
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    api->OnPostAuthentication().Remove<&Listener::OnPostAuthentication>(listener.get());
  }
  listener = nullptr;
  fetches.Reset();
  // Taken before the removal below, because the registry no longer finds it afterwards. The
  // pointer also keeps the service alive until its ShutdownAsync has ended.
  const auto service = Services::TryGet<IGiftsService>();
  RemoveIfRegistered<IGiftsDebugService>();
  RemoveIfRegistered<IGiftsService>();
  if (const auto server = Services::TryGet<INakamaServer>()) {
    server->UnregisterClient<IGiftsDebugClient>();
    server->UnregisterClient<IGiftsClient>();
  }
  if (service) co_await service->ShutdownAsync();
}

bool GiftsModule::AutoFetchPendingGiftsOnAuth() { return autoFetch; }
void GiftsModule::SetAutoFetchPendingGiftsOnAuth(bool isOn) {
  autoFetch = isOn;
  UpdatePostAuthSubscription();
}

base::FreeTask<> GiftsModule::FetchPendingGiftsAfterAuthAsync(std::string expectedUserId,
                                                              base::CancellationToken token) {
  if (!Services::IsRegistered<IGiftsService>()) co_return;
  if (base::IsBlank(expectedUserId)) {
    GiftsLog().Warn("FetchPendingGiftsAfterAuthAsync skipped: expected user id is empty.");
    co_return;
  }
  // Looks up the API service at each call, so it notices a change of account during the fetch. A
  // missing API service counts as another user.
  const auto isCurrentUser = [expectedUserId] {
    const auto api = Services::TryGet<INakamaApiService>();
    return api && api->UserId() == expectedUserId;
  };
  if (!isCurrentUser()) {
    GiftsLog().Info("FetchPendingGiftsAfterAuthAsync skipped: user {} is no longer authenticated.", expectedUserId);
    co_return;
  }
  const auto fetch = [token, isCurrentUser] {
    token.ThrowIfCancelled();
    // Looked up when the fetch starts, not earlier, since the module may have shut down by then;
    // in that case there is nothing to do.
    const auto service = std::dynamic_pointer_cast<GiftsService>(Services::TryGet<IGiftsService>());
    return service ? service->FetchPendingGiftsAfterAuthAsync(token, isCurrentUser) : base::AllOf({});
  };
  co_await fetches.RunOrJoin(expectedUserId, token, fetch);
}

}  // namespace server
