#pragma once
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"
#include "server/offers/common/OffersLogger.h"
#include "server/offers/common/OffersResult.h"
#include "server/offers/common/OffersService.h"

// What the modules of all kinds of offers have in common. Not thread-safe.
namespace server {

// Calls `sync` after each sign-in, on the main thread.
using SyncOffers = std::function<base::SharedTask<OffersSynchronizer::Result>(base::CancellationToken)>;
std::shared_ptr<LiveOpsModuleLife> ListenForOffers(SyncOffers sync);

// Returns a function that tells the signed-in player's id. If the game uses a client of its own and there is no server
// object, the account service is asked.
std::function<std::string()> WhoHasOffers();

// The lifetime of one kind of offers' module. Registers the client, the service and the trackers for the game. `Kind`
// names the classes.
template <class Kind>
class OffersModuleLife {
  using Services = sdk::MorvikTevlaServices;
  using Interface = typename Kind::Interface;
  using ClientInterface = typename Kind::ClientInterface;
  using Service = typename Kind::Service;

 public:
  static void Start(std::shared_ptr<ClientInterface> client) {
    const auto instances = Services::Get<IFeatureInstanceService>();
    const auto storage = Services::Get<IStorageService>();
    trackers_ = std::make_shared<typename Kind::TrackerRegistry>();
    trackers_->Register(std::make_shared<typename Kind::KelEventTracker>());
    const OffersNeeds needs{.instances = instances,
                            .storage = storage,
                            .getUserId = WhoHasOffers(),
                            .conditions = OfferConditionRegistryOwnership::Acquire(&service_)};
    service_ = std::make_shared<Service>(std::move(client), needs, trackers_);
    Services::Add<typename Kind::ITrackerRegistry>(trackers_);
    Services::Add<Interface>(service_);
    life_ = ListenForOffers([service = service_](auto token) { return service->SyncAfterSignInAsync(token); });
    service_->Start();
  }

  // Returns whether there was a service, which may be the game's own. Also cleans up after a Start that has thrown.
  static base::SharedTask<bool> Stop() {
    if (life_) std::exchange(life_, nullptr)->Stop();
    if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<ClientInterface>();
    RemoveIfCurrent<typename Kind::ITrackerRegistry>(std::exchange(trackers_, nullptr));
    std::shared_ptr<Interface> service = std::exchange(service_, nullptr);
    if (!service) service = Services::TryGet<Interface>();
    // Subscribers that learn of the end may still look up the service and the conditions, or start the module again.
    const base::SharedTask<bool> ending = EndService(service);
    RemoveIfCurrent<Interface>(service);
    if (!service_) OfferConditionRegistryOwnership::Release(&service_);
    co_return co_await ending.Anywhere();
  }

  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId) {
    return life_ ? life_->ResultFor(userId) : std::nullopt;
  }

 private:
  static inline std::shared_ptr<Service> service_;
  static inline std::shared_ptr<typename Kind::TrackerRegistry> trackers_;
  static inline std::shared_ptr<LiveOpsModuleLife> life_;
};

}  // namespace server
