#pragma once
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"
#include "server/offers/common/OffersLogger.h"
#include "server/offers/common/OffersResult.h"
#include "server/offers/common/OffersService.h"

// What the modules of all kinds of offers do alike. Main thread.
namespace server {

// Syncs the offers after each sign-in, on the main thread.
using SyncOffers = std::function<base::SharedTask<OffersSynchronizer::Result>(base::CancellationToken)>;
std::shared_ptr<LiveOpsModuleLife> ListenForOffers(SyncOffers sync,
                                                   std::function<void(StorageClearReason)> storageCleared);

// The module of one kind of offers while it runs: client, service and trackers are where the game finds them. The kind
// names its classes, its Log, and what it says when it has begun and ended.
template <class Kind>
class OffersModuleLife {
  using Services = sdk::MorvikTevlaServices;
  using Interface = typename Kind::Interface;
  using ClientInterface = typename Kind::ClientInterface;
  using Service = typename Kind::Service;

 public:
  static void Start() {
    const auto client = std::make_shared<typename Kind::Client>();
    Services::Get<INakamaServer>()->template RegisterClient<ClientInterface>(client);
    Start(client);
  }

  static void Start(std::shared_ptr<ClientInterface> client) {
    const auto server = Services::Get<INakamaServer>();
    const auto trackers = std::make_shared<typename Kind::TrackerRegistry>();
    trackers->Register(std::make_shared<typename Kind::KelEventTracker>());
    const OffersNeeds needs{.instances = Services::Get<IFeatureInstanceService>(),
                            .storage = Services::Get<IStorageService>(),
                            .getUserId = [server] { return server->UserId(); },
                            .conditions = OfferConditionRegistryOwnership::Acquire(&service_)};
    service_ = std::make_shared<Service>(std::move(client), needs, trackers);
    Services::Add<typename Kind::ITrackerRegistry>(trackers);
    Services::Add<Interface>(service_);
    life_ = ListenForOffers([service = service_](auto token) { return service->SyncAfterSignInAsync(token); },
                            [service = service_](auto reason) { service->OnStorageCleared(reason); });
    service_->Start();
    Kind::Log().Info(Kind::HasBegun);
  }

  static base::SharedTask<> Stop() {
    life_ = nullptr;  // hears nothing any more
    if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<ClientInterface>();
    OfferConditionRegistryOwnership::Release(&service_);
    NakamaModuleApi::ClearUnavailable<Interface>();
    if (!service_) co_return;  // its start has failed
    RemoveIfRegistered<Interface>();
    RemoveIfRegistered<typename Kind::ITrackerRegistry>();
    co_await std::exchange(service_, nullptr)->ShutdownAsync().Anywhere();
    Kind::Log().Info(Kind::HasEnded);
  }

  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId) {
    return life_ ? life_->ResultFor(userId) : std::nullopt;
  }

 private:
  static inline std::shared_ptr<Service> service_;
  static inline std::shared_ptr<LiveOpsModuleLife> life_;
};

}  // namespace server
