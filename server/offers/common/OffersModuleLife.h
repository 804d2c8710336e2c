#pragma once
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"
#include "server/offers/common/OffersLogger.h"
#include "server/offers/common/OffersResult.h"
#include "server/offers/common/OffersService.h"

// What the modules of all kinds of offers do alike. Main thread.
namespace server {

// Whether there is anything to start; a build without settings for these offers has none. The title is "Single Offers".
template <class Interface, class Settings>
bool ShouldStartOffers(const std::string& title) {
  if (sdk::SettingsAsset::Load<Settings>()) return StartModule<Interface, Settings>(OffersLog(), title) != nullptr;
  std::string name = title + "Settings.asset";
  std::erase(name, ' ');
  const std::string reason = name + " is not configured (Project Settings > Morvik > Nakama > " + title + ")";
  OffersLog().Info("{} does not start: {}.", title, reason);
  NakamaModuleApi::MarkUnavailable<Interface>(reason);
  return false;
}

// Syncs the offers after each sign-in, on the main thread.
using SyncOffers = std::function<base::SharedTask<OffersSynchronizer::Result>(base::CancellationToken)>;
std::shared_ptr<LiveOpsModuleLife> ListenForOffers(SyncOffers sync,
                                                   std::function<void(StorageClearReason)> storageCleared);

// The module of one kind of offers while it runs: client and service are where the game finds them.
template <class Interface, class Service, class ClientInterface, class Client>
class OffersModuleLife {
  using Services = sdk::MorvikTevlaServices;

 public:
  template <class Settings>
  static void Start(const std::string& title) {
    if (!ShouldStartOffers<Interface, Settings>(title)) return;
    const auto server = Services::Get<INakamaServer>();
    const auto client = std::make_shared<Client>();
    server->RegisterClient<ClientInterface>(client);
    service_ = std::make_shared<Service>(
        client, OffersNeeds{.instances = Services::Get<IFeatureInstanceService>(),
                            .storage = Services::Get<IStorageService>(),
                            .getUserId = [server] { return server->UserId(); },
                            .conditions = OfferConditionRegistryOwnership::Acquire(&service_)});
    Services::Add<Interface>(service_);
    life_ = ListenForOffers([service = service_](auto token) { return service->SyncAfterSignInAsync(token); },
                            [service = service_](auto reason) { service->OnStorageCleared(reason); });
    service_->Start();
    OffersLog().Info("{} module initialized", title);
  }

  static base::SharedTask<> Stop() {
    life_ = nullptr;  // hears nothing any more
    if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<ClientInterface>();
    OfferConditionRegistryOwnership::Release(&service_);
    NakamaModuleApi::ClearUnavailable<Interface>();
    if (!service_) return base::AllOf({});  // its start has failed
    RemoveIfRegistered<Interface>();
    return std::exchange(service_, nullptr)->ShutdownAsync();
  }

  static std::optional<PostAuthInitResult> ResultFor(const std::string& userId) {
    return life_ ? life_->ResultFor(userId) : std::nullopt;
  }

 private:
  static inline std::shared_ptr<Service> service_;
  static inline std::shared_ptr<LiveOpsModuleLife> life_;
};

}  // namespace server
