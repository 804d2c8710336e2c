/*
 * Fits single offers into the shared offers service by overriding its steps for syncing,
 * announcing, claiming and closing. A sync reads offer instances through the client into a Found,
 * which Adopt takes in as a whole. Claim reports take a second path: they are looked up in a cache
 * by user id and sent with that id.
 */
#pragma once
#include "server/offers/common/OffersService.h"
#include "server/offers/single/ISingleOffersClient.h"
#include "server/offers/single/SingleOffer.h"
#include "server/offers/single/SingleOfferClaimReportsCache.h"
#include "server/offers/single/SingleOffersTrackerRegistry.h"

namespace server {

class SingleOffersService : public OffersService<ISingleOffersService, SingleOffer> {
 public:
  SingleOffersService(std::shared_ptr<ISingleOffersClient> client, OffersNeeds needs,
                      std::shared_ptr<SingleOffersTrackerRegistry> trackers);  // may be null

  base::SharedTask<SyncResult> SyncAfterSignInAsync(base::CancellationToken token) override;
  bool HasUnsyncedChanges() override;
  base::FreeTask<> UploadBeforeLogoutAsync(base::CancellationToken token = {}) override;
  void MarkDisplayed(const std::string& offerId) override;
  // A later call replaces the provider, and null removes it. RewardedVideos returns a copy of the
  // pointer, so a caller holding one keeps the old provider alive after a change.
  void SetRewardedVideoProvider(std::shared_ptr<IOffersRewardedVideoProvider> provider) override {
    rewardedVideoProvider_ = std::move(provider);
  }

 private:
  using Cache = SingleOfferClaimReportsCache;
  using Reports = std::vector<OfferClaimReport>;
  using Run = std::optional<SingleOfferRunState>;
  // The order of the instances needs its own vector, because the map of failures is sorted by key.
  struct Found {                           // the result of a sync
    std::vector<std::string> instanceIds;  // in the server's order
    std::vector<SingleOfferRecord> offers;
    std::map<std::string, std::string> failures;
  };
  base::FreeTask<> CloseAsync() override;
  base::SharedTask<> RestoreFromCacheAsync() override;
  void RaiseOffersChanged() override;
  void RaiseInitialized() override;
  // Static, with its arguments passed by value: the running task holds its own client and
  // instances and does not depend on the service's fields.
  static base::FreeTask<Found> ReadAsync(std::shared_ptr<ISingleOffersClient> client,
                                         std::vector<OfferInstance> instances, base::CancellationToken token);
  OffersSyncAllResult Adopt(const Found& found);
  void CatchUp() override;
  OfferRef MakeOffer(const SingleOfferRecord& record, const Reports& reports) const;
  static void AddEarlierClaims(SingleOffer& offer, const Reports& reports);

  base::SharedTask<Reports> UnsentReportsAsync(std::string userId);
  static Reports ReportsIn(const Cache& cache, const std::string& userId);
  base::SharedTask<> SendReportsAsync(base::CancellationToken token);
  // The user id comes with the report, so the task stays tied to that user even if another one
  // signs in while it waits.
  base::SharedTask<bool> SendReportAsync(std::string userId, OfferClaimReport report, base::CancellationToken token);
  void SettleClaim(const OfferClaimReport& report, const Run& run);
  base::SharedTask<> ReportDisplayAsync(OfferRef offer);

  bool CanBeClaimed(const SingleOffer& offer) const override { return offer.CanBeClaimed(); }
  base::SharedTask<> KeepClaimAsync(OfferPaidClaimPin claim) override;
  std::shared_ptr<IOffersRewardedVideoProvider> RewardedVideos() const override { return rewardedVideoProvider_; }

  const std::shared_ptr<ISingleOffersClient> client_;
  // The constructor allows null here, so check it before each use.
  const std::shared_ptr<SingleOffersTrackerRegistry> trackers_;
  std::shared_ptr<IOffersRewardedVideoProvider> rewardedVideoProvider_;  // null until the game sets it
};

}  // namespace server
