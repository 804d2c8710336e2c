#pragma once
#include "sdk/core/AsyncExtensions.h"
#include "server/core/NakamaMainThread.h"
#include "server/offers/common/IOffersService.h"
#include "server/offers/common/OfferConditionRegistry.h"
#include "server/offers/common/OfferSnapshot.h"
#include "server/offers/common/OffersLogger.h"
#include "server/offers/common/OffersSynchronizer.h"

namespace server {

struct OffersNeeds {
  std::shared_ptr<IFeatureInstanceService> instances;
  std::shared_ptr<IStorageService> storage;
  std::function<std::string()> getUserId;               // empty when nobody is signed in
  std::shared_ptr<IOfferConditionResolver> conditions;  // none: offers are for everybody
};

// What the services of all kinds of offers do alike: they have the offers of one player, and let them go with him.
// `Interface` is what the game sees. Main thread.
template <class Interface, class Offer>
class OffersService : public Interface, public std::enable_shared_from_this<OffersService<Interface, Offer>> {
 public:
  using SyncResult = OffersSynchronizer::Result;
  using OfferRef = std::shared_ptr<Offer>;

  typename Interface::OfferList Offers() const override {
    return {snapshot_.Offers().begin(), snapshot_.Offers().end()};
  }
  base::SharedTask<SyncResult> SyncAllAsync(base::CancellationToken token = {}) override {
    needs_.instances->InvalidateListCache();
    return SyncAfterSignInAsync(std::move(token));
  }
  std::shared_ptr<OfferDiscardedPaidClaimsLedger> DiscardedPaidClaims() const override { return discarded_; }

  // For the module.
  void Start();  // once, after it was made
  // Without asking again which offers there are.
  virtual base::SharedTask<SyncResult> SyncAfterSignInAsync(base::CancellationToken token) = 0;
  void OnStorageCleared(StorageClearReason reason) {
    store_->OnStorageCleared(reason);
    discarded_->OnStorageCleared(reason);
  }
  base::SharedTask<> ShutdownAsync() {  // once; whoever asks again waits for the same
    if (!shuttingDown_) shuttingDown_ = CloseAsync();
    return shuttingDown_;
  }

 protected:
  virtual base::SharedTask<> CloseAsync();
  OffersService(OffersNeeds needs, std::string featureId, StorageType cache, StorageType discardedClaims);
  virtual base::SharedTask<> RestoreFromCacheAsync() = 0;  // shows what the device has, unless there is something newer
  virtual void OnReady() {}                                // the first offers are there

  // Whether there is somebody to sync for. Shows what the device has of him.
  base::SharedTask<bool> PrepareSyncAsync(bool isClientReady);
  bool CanRestore(const std::string& owner, std::int64_t generation) const;  // when that was read at this generation
  // These are the offers now, and this is their player; none without a player.
  void Publish(std::vector<OfferRef> offers, const std::string& owner, bool isConfirmedByServer);
  static SyncResult NotSignedIn() {
    return sdk::Error(OffersError::NotReady, std::string("Sign in before asking for the offers."));
  }
  bool IsForPlayer(const OfferConditionGroup& conditions) const {
    return !needs_.conditions || needs_.conditions->IsMet(conditions);
  }
  static sdk::Error<OffersError> NotFree(const std::string& offerId) {
    return {OffersError::NotSupported, "'" + offerId + "' is not free, and only what is free can be claimed."};
  }
  base::SharedTask<> TryRestoreAsync();

  const OffersNeeds needs_;
  const std::shared_ptr<OfferStore> store_;
  const std::shared_ptr<OffersSynchronizer> synchronizer_;
  const std::shared_ptr<OfferDiscardedPaidClaimsLedger> discarded_;
  OfferSnapshot<Offer> snapshot_;
  std::string owner_;
  base::SharedTask<> shuttingDown_;
  bool isConfirmed_ = false, hasInitialized_ = false, isShutDown_ = false;
};

// ---- how it works ----

template <class Interface, class Offer>
OffersService<Interface, Offer>::OffersService(OffersNeeds needs, std::string featureId, StorageType cache,
                                               StorageType discardedClaims)
    : needs_(std::move(needs)),
      store_(OfferStore::Create(needs_.storage, cache)),
      synchronizer_(std::make_shared<OffersSynchronizer>(
          OffersSynchronizer::Needs{std::move(featureId), needs_.instances, store_, needs_.getUserId})),
      discarded_(std::make_shared<OfferDiscardedPaidClaimsLedger>(needs_.storage, discardedClaims, needs_.getUserId)) {}

template <class Interface, class Offer>
void OffersService<Interface, Offer>::Start() {
  // The storage says so on any thread.
  const auto drop = [weak = this->weak_from_this(), main = base::MainThread::Current()] {
    sdk::Forget(RunOn(main, [weak] {
      if (const auto known = weak.lock()) known->Publish({}, "", false);
    }));
  };
  store_->Invalidated.Add("OffersService", drop);
  sdk::Forget(TryRestoreAsync());
}

template <class Interface, class Offer>
base::SharedTask<> OffersService<Interface, Offer>::TryRestoreAsync() {
  const base::SharedTask<> restoring = RestoreFromCacheAsync();
  co_await base::Settled(restoring);
  if (!restoring.Failure()) co_return;
  OffersLog().Warn("Restoring the offers failed; the first synchronization will publish them instead. {}",
                   base::MessageOf(restoring.Failure()));
}

template <class Interface, class Offer>
base::SharedTask<bool> OffersService<Interface, Offer>::PrepareSyncAsync(bool isClientReady) {
  const std::string userId = needs_.getUserId();
  if (isShutDown_ || userId.empty() || !isClientReady) co_return false;
  if (owner_ != userId) Publish({}, "", false);
  if (owner_.empty()) co_await TryRestoreAsync();
  co_return true;
}

template <class Interface, class Offer>
bool OffersService<Interface, Offer>::CanRestore(const std::string& owner, std::int64_t generation) const {
  const std::string userId = needs_.getUserId();
  return !isShutDown_ && owner_.empty() && !owner.empty() && generation == store_->Generation() &&
         (userId.empty() || userId == owner);
}

template <class Interface, class Offer>
void OffersService<Interface, Offer>::Publish(std::vector<OfferRef> offers, const std::string& owner,
                                              bool isConfirmedByServer) {
  const bool hasChanged = snapshot_.Replace(std::move(offers));
  owner_ = owner;
  isConfirmed_ = isConfirmedByServer;
  if (hasChanged) this->OnOffersChanged.Raise();
  if (owner.empty() || std::exchange(hasInitialized_, true)) return;
  this->OnInitialized.Raise();
  OnReady();
}

template <class Interface, class Offer>
base::SharedTask<> OffersService<Interface, Offer>::CloseAsync() {
  isShutDown_ = true;
  synchronizer_->Close();
  Publish({}, "", false);
  this->OnInitialized.RemoveAll();
  this->OnOffersChanged.RemoveAll();
  co_await store_->CloseAsync().Anywhere();
  co_await discarded_->CloseAsync().Anywhere();
}

}  // namespace server
