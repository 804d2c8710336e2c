#pragma once
#include <mutex>

#include "base/SharedSlot.h"
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"
#include "server/offers/common/OffersLogger.h"
#include "server/offers/common/OffersResult.h"
#include "server/offers/common/OffersService.h"

// What the modules of all kinds of offers have in common.
namespace server {

// Calls `sync` after each sign-in, on the main thread, until the returned object is stopped or destroyed.
using SyncOffers = std::function<base::SharedTask<OffersSynchronizer::Result>(base::CancellationToken)>;
std::shared_ptr<LiveOpsModuleLife> ListenForOffers(SyncOffers sync);

// Returns a function that returns the signed-in player's id. The function asks INakamaServer, or INakamaApiService if
// no INakamaServer is registered when UserIdSource is called.
std::function<std::string()> UserIdSource();

// Starts and ends the module of one kind of offers, and registers the module's service and trackers for the game.
// `Kind` names the classes.
template <class Kind>
class OffersModuleLife {
  using Services = sdk::MorvikTevlaServices;
  using Interface = typename Kind::Interface;

 public:
  // What the service registry has of this kind of offers. Each part may be null.
  struct Parts {
    std::shared_ptr<Interface> service;
    std::shared_ptr<typename Kind::ITrackerRegistry> trackers;
    std::shared_ptr<typename Kind::IDebugService> debugService;
  };

  // Locked while a module starts, and while its parts are removed. Recursive, since a callback of WhenServiceRegistered
  // may call the module meanwhile.
  static inline std::recursive_mutex Gate;

  // Call with the gate locked. Adds each part to `made` as soon as it exists, so that the caller can clean up if the
  // start throws.
  static void Start(std::shared_ptr<typename Kind::ClientInterface> client, Parts& made) {
    const auto instances = Services::Get<IFeatureInstanceService>();
    const auto storage = Services::Get<IStorageService>();
    const auto trackers = std::make_shared<typename Kind::TrackerRegistry>();
    trackers->Register(std::make_shared<typename Kind::KelEventTracker>());
    const OffersNeeds needs{.instances = instances,
                            .storage = storage,
                            .getUserId = UserIdSource(),
                            .conditions = OfferConditionRegistryOwnership::Acquire(&life_)};
    const auto service = std::make_shared<typename Kind::Service>(std::move(client), needs, trackers);
    made.service = service;
    made.trackers = trackers;
    Services::Add<typename Kind::ITrackerRegistry>(trackers);
    Services::Add<Interface>(service);
    life_.Exchange(ListenForOffers([service](auto token) { return service->SyncAfterSignInAsync(token); }));
    service->Start();
  }

  // Ends the registered service, even if the game has registered it in place of that of Start. Then removes all parts,
  // even if the service has thrown, but no parts of a newer start. While the service ends, its subscribers still find
  // every part. The gate is not locked then, so a subscriber may wait for another thread that starts or ends the
  // module. Returns whether there was a service.
  static base::FreeTask<bool> Stop() {
    Parts parts;
    std::shared_ptr<LiveOpsModuleLife> life;
    {
      const std::lock_guard lock(Gate);
      parts = {Services::TryGet<Interface>(), Services::TryGet<typename Kind::ITrackerRegistry>(),
               Services::TryGet<typename Kind::IDebugService>()};
      life = life_.Exchange(nullptr);
    }
    if (life) life->Stop();
    const auto ending = co_await base::Settled(End(parts.service));
    {
      const std::lock_guard lock(Gate);
      const auto current = Services::TryGet<Interface>();
      if (!current || current == parts.service) Remove(parts);
    }
    co_await ending;
    co_return parts.service != nullptr;
  }

  // Removes the parts that are still registered, and the clients. Call with the gate locked.
  static void Remove(const Parts& parts) {
    if (const auto life = life_.Exchange(nullptr)) life->Stop();
    RemoveIfCurrent<Interface>(parts.service);
    OfferConditionRegistryOwnership::Release(&life_);
    RemoveIfCurrent<typename Kind::ITrackerRegistry>(parts.trackers);
    RemoveIfCurrent<typename Kind::IDebugService>(parts.debugService);
    if (const auto server = Services::TryGet<INakamaServer>()) {
      server->UnregisterClient<typename Kind::ClientInterface>();
      server->UnregisterClient<typename Kind::IDebugClient>();
    }
  }

  // Ends a service that may be null.
  static base::FreeTask<> End(std::shared_ptr<Interface> service) {
    if (service) co_await sdk::InvokeAsync([service] { return service->ShutdownAsync(); });
  }

  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId) {
    const auto life = life_.Get();
    return life ? life->ResultFor(userId) : std::nullopt;
  }

 private:
  static inline base::SharedSlot<LiveOpsModuleLife> life_;
};

}  // namespace server
