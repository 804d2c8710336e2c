#pragma once
#include "server/liveops/IFeatureInstanceService.h"
#include "server/liveops/offers/OfferSnapshot.h"
#include "server/liveops/offers/OfferStore.h"
#include "server/liveops/offers/single/ISingleOffersClient.h"
#include "server/liveops/offers/single/SingleOffer.h"
#include "server/liveops/offers/single/SingleOfferClaimReportsCache.h"

namespace server {

class SingleOffersService : public ISingleOffersService, public std::enable_shared_from_this<SingleOffersService> {
 public:
  struct Needs {
    std::shared_ptr<IFeatureInstanceService> instances;
    std::shared_ptr<ISingleOffersClient> client;
    std::shared_ptr<IStorageService> storage;
    std::function<std::string()> getUserId;  // empty when nobody is signed in
  };
  using SyncResult = sdk::Result<OffersSyncAllResult, OffersError>;
  static std::shared_ptr<SingleOffersService> Create(Needs needs);

  OfferList Offers() const override;
  base::SharedTask<SyncResult> SyncAllAsync(base::CancellationToken token = {}) override;
  void MarkDisplayed(const std::string& offerId) override;
  base::SharedTask<sdk::Result<OfferProduct, OffersError>> ClaimAsync(std::string offerId) override;

  base::SharedTask<SyncResult> SyncAfterSignInAsync(base::CancellationToken token);  // the instances are known
  base::SharedTask<> RestoreFromCacheAsync();  // the offers of the last sign-in; once, at the start
  void OnStorageCleared(StorageClearReason reason) { store_->OnStorageCleared(reason); }
  base::SharedTask<> ShutdownAsync();

 private:
  using Cache = SingleOfferClaimReportsCache;
  using Offer = std::shared_ptr<SingleOffer>;
  using Reports = std::vector<OfferClaimReport>;
  using Run = std::optional<SingleOfferRunState>;
  struct Found {  // by a synchronization
    std::vector<SingleOfferRecord> offers;
    std::map<std::string, std::string> failures;
  };
  explicit SingleOffersService(Needs needs);
  static base::SharedTask<Found> ReadAsync(Needs needs, base::CancellationToken token);
  base::SharedTask<Reports> UnsentReportsAsync(std::string userId);
  Offer MakeOffer(const SingleOfferRecord& record, const Reports& reports) const;
  OffersSyncAllResult Adopt(const std::string& userId, const Found& found, const Reports& reports);
  void Publish(std::vector<Offer> offers, const std::string& owner);
  // What the device knows of this player, in the background.
  void Change(std::string userId, std::function<void(Cache&)> change);

  base::SharedTask<> SendReportsAsync(base::CancellationToken token);
  base::SharedTask<bool> SendReportAsync(std::string userId, OfferClaimReport report, base::CancellationToken token);
  void SettleClaim(const OfferClaimReport& report, const Run& run);
  base::SharedTask<> ReportDisplayAsync(Offer offer);

  const Needs needs_;
  const std::shared_ptr<OfferStore> store_;
  OfferSnapshot<SingleOffer> snapshot_;
  std::string owner_;         // whose offers they are
  bool isConfirmed_ = false;  // by the server, since the start
  bool hasInitialized_ = false, isShutDown_ = false;
  int lastPass_ = 0, adoptedPass_ = 0;
  base::SharedSemaphore sending_{1};
};

}  // namespace server
