#pragma once
#include <set>

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/Uuid.h"
#include "server/accounts/UnsyncedChangesBeforeLogout.h"
#include "server/core/NakamaMainThread.h"
#include "server/offers/common/IOffersService.h"
#include "server/offers/common/OfferClaimPipeline.h"
#include "server/offers/common/OfferConditionRegistry.h"
#include "server/offers/common/OfferPaidClaimRecovery.h"
#include "server/offers/common/OfferRunClock.h"
#include "server/offers/common/OfferSnapshot.h"
#include "server/offers/common/OffersLogger.h"
#include "server/offers/common/OffersSynchronizer.h"

namespace server {

struct OffersNeeds {
  std::shared_ptr<IFeatureInstanceService> instances;
  std::shared_ptr<IStorageService> storage;
  std::function<std::string()> getUserId = [] { return ""; };  // returns empty if no player is signed in
  std::shared_ptr<IOfferConditionResolver> conditions;         // null: every offer is for every player
  std::shared_ptr<const OfferClockSource> clockSource = {};    // null: the system's clocks
};

struct OffersKind {
  std::string featureId;                           // "single_offer"
  StorageType cache, paidClaims, discardedClaims;  // the stored classes
  const char* cacheFailure;                        // log texts
  const char* restoreFailure;
};

// Base of the services of all kinds of offers. Holds the offers of one player, and drops them when that player leaves.
// `Interface` is what the game sees. Main thread only.
template <class Interface, class Offer>
class OffersService : public Interface,
                      public IOfferPaidClaimRecoveryFamily,
                      public IUnsyncedChangesSource,  // a sign-out reports unsent claims first
                      public std::enable_shared_from_this<OffersService<Interface, Offer>> {
 public:
  using SyncResult = OffersSynchronizer::Result;
  using ClaimResult = sdk::Result<OfferProduct, OffersError>;
  using OfferRef = std::shared_ptr<Offer>;

  typename Interface::OfferList Offers() const override {
    return {snapshot_.Offers().begin(), snapshot_.Offers().end()};
  }
  base::SharedTask<SyncResult> SyncAllAsync(base::CancellationToken token = {}) override {
    needs_.instances->InvalidateListCache();
    return SyncAfterSignInAsync(std::move(token));
  }
  base::SharedTask<ClaimResult> ClaimAsync(std::string offerId) override;
  void SetPaymentProvider(std::shared_ptr<IOffersPaymentProvider> provider) override {
    paymentProvider_ = std::move(provider);
    RecoverPaidClaims();
  }
  std::shared_ptr<OfferDiscardedPaidClaimsLedger> DiscardedPaidClaims() const override { return discarded_; }
  base::SharedTask<> ShutdownAsync() override {
    if (!std::exchange(isShutDown_, true)) {
      const base::SharedTask<> closing = CloseAsync();  // a subscriber may call ShutdownAsync again during the call
      closing.WhenEnded([closing, closed = closed_] { closed.TryEndAs(closing); });
    }
    return closed_.Task();
  }

  // For the module:
  void Start();  // call once after construction
  // Like SyncAllAsync, but uses the cached list of feature instances.
  virtual base::SharedTask<SyncResult> SyncAfterSignInAsync(base::CancellationToken token) = 0;

 protected:
  virtual base::FreeTask<> CloseAsync();
  OffersService(OffersNeeds needs, OffersKind kind);
  virtual base::SharedTask<> RestoreFromCacheAsync() = 0;  // shows the stored offers, unless newer ones are shown
  virtual void RaiseOffersChanged() = 0;
  virtual void RaiseInitialized() = 0;

  // Returns whether a player is signed in and the server can be asked. Shows the player's stored offers if none are
  // shown.
  base::SharedTask<bool> PrepareSyncAsync(bool isClientReady);
  // Returns whether stored offers of this owner may be shown. `generation` is OfferStore::InvalidationGeneration from
  // before they were read.
  bool CanRestore(const std::string& owner, std::int64_t generation) const;
  // Adds the current offers of failed instances unchanged, since they may have claims that the server does not know.
  void KeepFailed(const std::map<std::string, std::string>& failures, const std::vector<std::string>& serversOrder,
                  std::vector<OfferRef>& offers) const;
  // Replaces the offers and their owner; an empty owner means no player. Returns false if they do not stay: subscribers
  // may end the service or sign out.
  bool Publish(std::vector<OfferRef> offers, const std::string& owner, bool isConfirmedByServer);
  // Ends a sync whose offers are in snapshot_: recovers paid claims and returns the result.
  OffersSyncAllResult Conclude(std::vector<std::string> successes, std::map<std::string, std::string> failures);
  static SyncResult NotSignedIn() {
    return sdk::Error(OffersError::NotReady,
                      std::string("Nobody is signed in, the client is not ready, or the service has ended."));
  }

  // Applies stored claims, which the server may not know, to the current offers. Called before the next claim, if the
  // stored data was not loaded when the offers arrived.
  virtual void CatchUp() = 0;
  OfferDiscardedPaidClaimReason WhyGone(const OfferPaidClaimPin& pin) const override;
  virtual bool HasProduct(const Offer&, const OfferProduct&) const { return true; }  // whether it is still offered
  virtual bool CanBeClaimed(const Offer& offer) const = 0;
  virtual int CycleOf(const Offer&) const { return 0; }
  virtual std::string NewClaimId(const Offer&) const { return sdk::NewUuid(); }
  virtual void OnClaimEnded(Offer&) {}
  virtual std::shared_ptr<IOffersRewardedVideoProvider> RewardedVideos() const { return nullptr; }

  const OffersNeeds needs_;
  const char* const restoreFailure_;
  const std::shared_ptr<OfferStore> store_;
  const std::shared_ptr<OffersSynchronizer> synchronizer_;
  const std::shared_ptr<OfferPaidClaimPinLedger> pins_;
  const std::shared_ptr<OfferDiscardedPaidClaimsLedger> discarded_;
  OfferSnapshot<Offer> snapshot_;
  std::string owner_;
  bool isConfirmed_ = false, isShutDown_ = false;

 private:
  base::SharedTask<> TryRestoreAsync();
  // Does nothing once the service has shut down: the claim stays stored (OfferPaidClaimPin), and the next service
  // records it.
  static base::SharedTask<bool> RecordDiscardedAsync(std::weak_ptr<OffersService> service,
                                                     OfferDiscardedPaidClaim claim) {
    const auto known = service.lock();
    co_return known && !known->isShutDown_ && co_await known->discarded_->RecordAsync(std::move(claim));
  }
  bool CanAskFor(OfferPriceType price) const;
  static sdk::Error<OffersError> NoProviderFor(const std::string& offerId) {
    return sdk::Error(OffersError::NotSupported,
                      "No payment or video provider is registered for the price of '" + offerId + "'.");
  }
  base::SharedTask<ClaimResult> ClaimInTurnAsync(OfferPaidClaimPin claim);
  base::SharedTask<bool> IsStillDueAsync(OfferPaidClaimPin claim);
  using Refusal = std::optional<sdk::Error<OffersError>>;
  base::SharedTask<Refusal> AskForPriceAsync(OfferPaidClaimPin claim);
  void RecoverPaidClaims() {
    if (undescribed_ && paymentProvider_) sdk::Forget(recovery_->RecoverAsync(paymentProvider_));
  }

  std::shared_ptr<sdk::ITrustedTimeService> time_;  // may be null
  std::uint64_t timeHandler_ = 0;
  std::shared_ptr<IOffersPaymentProvider> paymentProvider_;  // null until the game sets it
  std::shared_ptr<OfferPaidClaimRecovery> recovery_;
  // Offers whose video the player has watched without getting the claim, since it could not be stored.
  std::set<std::string> seenInVain_;
  const base::SharedCompletion<> closed_;
  bool hasInitialized_ = false;
  bool hasReportedRestoring_ = false;  // a failure to restore the offers was logged
  bool isBehind_ = false;              // the stored data is not applied to the offers yet
  // The player's offers that the latest sync could not read, with the reasons. Empty until a sync has ended.
  std::optional<std::map<std::string, std::string>> undescribed_;
};

// ---- implementation ----

template <class Interface, class Offer>
OffersService<Interface, Offer>::OffersService(OffersNeeds needs, OffersKind kind)
    : needs_(std::move(needs)),
      restoreFailure_(kind.restoreFailure),
      store_(OfferStore::Create(needs_.storage, kind.cache, needs_.getUserId, kind.cacheFailure)),
      synchronizer_(std::make_shared<OffersSynchronizer>(OffersSynchronizer::Needs{
          kind.featureId, base::Given(needs_.instances, "featureInstances"), store_, needs_.getUserId})),
      pins_(std::make_shared<OfferPaidClaimPinLedger>(needs_.storage, kind.paidClaims, needs_.getUserId)),
      discarded_(
          std::make_shared<OfferDiscardedPaidClaimsLedger>(needs_.storage, kind.discardedClaims, needs_.getUserId)) {}

template <class Interface, class Offer>
void OffersService<Interface, Offer>::Start() {
  UnsyncedChangesBeforeLogout::Add(this->weak_from_this());
  const auto recordDiscarded = [weak = this->weak_from_this()](const OfferDiscardedPaidClaim& claim) {
    return RecordDiscardedAsync(weak, claim);
  };
  recovery_ = std::make_shared<OfferPaidClaimRecovery>(pins_, recordDiscarded, this->weak_from_this());
  // Raised on any thread.
  const auto drop = [weak = this->weak_from_this(), main = base::MainThread::Current()] {
    sdk::Forget(RunOn(main, [weak] {
      if (const auto known = weak.lock()) known->Publish({}, "", false);
    }));
  };
  store_->Invalidated.Add("OffersService", drop);
  time_ = sdk::MorvikTevlaServices::TryGet<sdk::ITrustedTimeService>();
  if (time_) {
    timeHandler_ = time_->OnServerTimeSynced.Add("OffersService", [weak = this->weak_from_this()](std::int64_t) {
      const auto known = weak.lock();
      if (known && known->synchronizer_->HasTimeMoved()) sdk::Forget(known->SyncAfterSignInAsync({}));
    });
  }
  sdk::Forget(TryRestoreAsync());
}

template <class Interface, class Offer>
base::SharedTask<> OffersService<Interface, Offer>::TryRestoreAsync() {
  const auto restoring = co_await base::Settled(RestoreFromCacheAsync());
  if (!restoring.Failure()) co_return;
  const bool isOver = restoring.WasCancelled() || base::As<OffersStorageInvalidatedException>(restoring.Failure());
  if (isOver || std::exchange(hasReportedRestoring_, true)) {  // each sync tries again, but the failure is logged once
    co_return OfferStore::LogFailure(restoring, "read the cached offers");
  }
  OffersLog().Exception(restoring.Failure(), restoreFailure_);
}

template <class Interface, class Offer>
base::SharedTask<bool> OffersService<Interface, Offer>::PrepareSyncAsync(bool isClientReady) {
  const std::string userId = needs_.getUserId();
  if (isShutDown_ || userId.empty() || !isClientReady) co_return false;
  store_->Rearm();
  if (owner_ != userId) Publish({}, "", false);
  if (owner_.empty()) co_await TryRestoreAsync();
  co_return true;
}

template <class Interface, class Offer>
bool OffersService<Interface, Offer>::CanRestore(const std::string& owner, std::int64_t generation) const {
  const std::string userId = needs_.getUserId();
  return !isShutDown_ && owner_.empty() && !owner.empty() && generation == store_->InvalidationGeneration() &&
         (userId.empty() || userId == owner);
}

template <class Interface, class Offer>
void OffersService<Interface, Offer>::KeepFailed(const std::map<std::string, std::string>& failures,
                                                 const std::vector<std::string>& serversOrder,
                                                 std::vector<OfferRef>& offers) const {
  for (const auto& [offerId, reason] : failures) {
    if (const OfferRef earlier = snapshot_.Find(offerId)) offers.push_back(earlier);
  }
  std::ranges::sort(offers, {},
                    [&](const OfferRef& offer) { return std::ranges::find(serversOrder, offer->OfferId()); });
}

template <class Interface, class Offer>
bool OffersService<Interface, Offer>::Publish(std::vector<OfferRef> offers, const std::string& owner,
                                              bool isConfirmedByServer) {
  const bool hasLeft = isConfirmedByServer && owner != needs_.getUserId();
  if (hasLeft || (isShutDown_ && !owner.empty())) return false;
  const bool hasChanged = snapshot_.Replace(std::move(offers));
  if (owner != owner_) seenInVain_.clear();
  isBehind_ = isConfirmedByServer && (!store_->template Loaded<IStorageObject>() || (isBehind_ && owner == owner_));
  owner_ = owner;
  isConfirmed_ = isConfirmedByServer;
  undescribed_.reset();
  if (hasChanged) RaiseOffersChanged();
  if (!owner_.empty() && !std::exchange(hasInitialized_, true)) RaiseInitialized();
  return owner_ == owner;
}

template <class Interface, class Offer>
OffersSyncAllResult OffersService<Interface, Offer>::Conclude(std::vector<std::string> successes,
                                                              std::map<std::string, std::string> failures) {
  using enum OffersSyncAllStatus;
  undescribed_ = failures;
  RecoverPaidClaims();
  return {failures.empty() ? AllSucceeded : PartialFailure,
          {snapshot_.Offers().begin(), snapshot_.Offers().end()},
          std::move(successes),
          std::move(failures)};
}

template <class Interface, class Offer>
base::FreeTask<> OffersService<Interface, Offer>::CloseAsync() {
  paymentProvider_ = nullptr;
  synchronizer_->Close();
  if (time_) time_->OnServerTimeSynced.Remove(timeHandler_);
  Publish({}, "", false);
  this->OnInitialized.RemoveAll();
  this->OnOffersChanged.RemoveAll();
  co_await pins_->CloseAsync();
  co_await store_->CloseAsync();
  co_await discarded_->CloseAsync();
}

// ---- claims ----

template <class Interface, class Offer>
OfferDiscardedPaidClaimReason OffersService<Interface, Offer>::WhyGone(const OfferPaidClaimPin& pin) const {
  using enum OfferDiscardedPaidClaimReason;
  if (!undescribed_ || undescribed_->contains(pin.OfferId)) {
    throw base::InvalidOperation("The server has not described the offer '" + pin.OfferId + "'.");
  }
  const OfferRef offer = snapshot_.Find(pin.OfferId);
  if (!offer) return InstanceGone;
  return HasProduct(*offer, pin.Product) ? Unspecified : SlotNoLongerAvailable;
}

template <class Interface, class Offer>
bool OffersService<Interface, Offer>::CanAskFor(OfferPriceType price) const {
  if (price == OfferPriceType::Iap) return paymentProvider_ != nullptr;
  return price == OfferPriceType::RewardedVideo ? RewardedVideos() != nullptr : price == OfferPriceType::Free;
}

template <class Interface, class Offer>
auto OffersService<Interface, Offer>::ClaimAsync(std::string offerId) -> base::SharedTask<ClaimResult> {
  using enum OffersError;
  const OfferRef offer = snapshot_.Find(offerId);
  if (!offer) co_return sdk::Error(InvalidArgument, "There is no offer '" + offerId + "'.");
  const OfferProduct product = offer->Product();
  if (!CanAskFor(product.Price.Type)) co_return NoProviderFor(offerId);
  const bool isAvailable = !needs_.conditions || needs_.conditions->IsMet(offer->Config().Conditions);
  const std::shared_ptr<OfferClaimPipeline> pipeline = offer->ClaimPipeline();
  if (!isAvailable || !CanBeClaimed(*offer) || !pipeline->TryBegin()) {
    co_return sdk::Error(
        NotReady,
        "'" + offerId + "' cannot be claimed now: it is not available to the player, or another claim is running.");
  }
  const std::string claimId = NewClaimId(*offer);
  const auto claiming = co_await base::Settled(
      ClaimInTurnAsync({claimId, offerId, offer->InstanceId(), CycleOf(*offer), product, owner_}));
  pipeline->End();
  if (const OfferRef current = snapshot_.Find(offerId)) OnClaimEnded(*current);
  // The caller gives the rewards before anything else runs.
  if (claiming.Result().IsSuccess()) recovery_->OnGiven(claimId);
  co_return claiming.Result();
}

template <class Interface, class Offer>
auto OffersService<Interface, Offer>::ClaimInTurnAsync(OfferPaidClaimPin claim) -> base::SharedTask<ClaimResult> {
  using enum OffersError;
  const std::string owner = owner_;
  const auto looking = co_await base::Settled(IsStillDueAsync(claim));
  if (looking.Failure()) co_return sdk::Error(RequestFailed, looking.Failure());
  if (!looking.Result()) co_return sdk::Error(NotReady, "'" + claim.OfferId + "' was already claimed.");
  // The provider was removed in the meantime.
  if (!CanAskFor(claim.Product.Price.Type)) co_return NoProviderFor(claim.OfferId);
  const auto refusal = co_await AskForPriceAsync(claim);
  if (refusal) co_return *refusal;
  const auto keeping = co_await base::Settled(owner == owner_ ? KeepClaimAsync(claim) : base::AllOf({}));
  if (owner != owner_) {
    pins_->Abandon(claim.ClaimId);
    co_return sdk::Error(RequestFailed, std::string("The player signed out during the claim."));
  }
  if (!keeping.Failure()) co_return claim.Product;
  // The player can claim a free product again, and must not get it twice.
  if (claim.Product.Price.Type == OfferPriceType::Free) co_await base::Settled(pins_->UnpinAsync(claim.ClaimId));
  pins_->Abandon(claim.ClaimId);
  OffersLog().Warn("The claim of '{}' could not be stored, and the player gets no reward: {}", claim.OfferId,
                   base::Describe(keeping.Failure()));
  co_return sdk::Error(RequestFailed, keeping.Failure());
}

template <class Interface, class Offer>
base::SharedTask<bool> OffersService<Interface, Offer>::IsStillDueAsync(OfferPaidClaimPin claim) {
  if (!isBehind_) co_return true;
  co_await store_->template LoadAsync<IStorageObject>();
  if (std::exchange(isBehind_, false)) CatchUp();
  const OfferRef offer = snapshot_.Find(claim.OfferId);
  const bool isDue =
      offer && CanBeClaimed(*offer) && offer->Product() == claim.Product && CycleOf(*offer) == claim.Cycle;
  co_return isDue;
}

// Charges the player. Returns why the price was not paid, or empty if it was.
template <class Interface, class Offer>
auto OffersService<Interface, Offer>::AskForPriceAsync(OfferPaidClaimPin claim) -> base::SharedTask<Refusal> {
  if (claim.Product.Price.Type == OfferPriceType::Iap) {
    const auto paid = co_await recovery_->PayAsync(paymentProvider_, claim);
    co_return paid.IsFailure() ? Refusal(paid.GetError()) : Refusal();
  }
  const bool costsVideo = claim.Product.Price.Type == OfferPriceType::RewardedVideo;
  if (costsVideo && seenInVain_.erase(claim.OfferId) == 0) {
    const auto show = [videos = RewardedVideos(), id = claim.OfferId] { return videos->ShowAsync(id); };
    const auto showing = co_await base::Settled(sdk::InvokeAsync(show));
    if (showing.Failure()) co_return Refusal(sdk::Error(OffersError::RequestFailed, showing.Failure()));
    if (!showing.Result()) {
      co_return Refusal(
          sdk::Error(OffersError::Cancelled, std::string("The player did not watch the video to its end.")));
    }
  }
  const auto pinning = co_await base::Settled(pins_->PinAsync(claim));
  if (pinning.Failure() && costsVideo && claim.UserId == owner_) seenInVain_.insert(claim.OfferId);
  co_return pinning.Failure() ? Refusal(sdk::Error(OffersError::RequestFailed, pinning.Failure())) : Refusal();
}

}  // namespace server
