#include "server/offers/common/OfferStorageOwnerWatch.h"

#include "server/offers/common/OffersLogger.h"

namespace server {

OfferStorageOwnerWatch::OfferStorageOwnerWatch(std::shared_ptr<IStorageService> storage, Handler onInvalidated,
                                               std::function<std::string()> currentUserId)
    : onInvalidated_(base::Given(onInvalidated, "onInvalidated")),
      currentUserId_(std::move(currentUserId)),
      subscription_(std::move(storage), std::move(onInvalidated)),
      lastUserId_(currentUserId_ ? currentUserId_() : "") {}

std::shared_ptr<OfferStorageOwnerWatch> OfferStorageOwnerWatch::Create(std::shared_ptr<IStorageService> storage,
                                                                       Handler onInvalidated,
                                                                       std::function<std::string()> currentUserId) {
  const std::shared_ptr<OfferStorageOwnerWatch> watch(new OfferStorageOwnerWatch(
      base::Given(std::move(storage), "storage"), std::move(onInvalidated), std::move(currentUserId)));
  StorageClearedSignal::Cleared().Add<&OfferStorageOwnerWatch::HandleCleared>(watch);
  return watch;
}

void OfferStorageOwnerWatch::InvalidateIfAnotherUserSignedIn() {
  const std::string userId = currentUserId_ ? currentUserId_() : "";
  if (userId.empty()) return;
  std::string earlier;
  {
    const std::lock_guard lock(mutex_);
    earlier = std::exchange(lastUserId_, userId);
  }
  if (!earlier.empty() && earlier != userId) onInvalidated_(EveryType);
}

void OfferStorageOwnerWatch::Rearm() {
  if (isDisposed_) return;
  InvalidateIfAnotherUserSignedIn();
  subscription_.Rearm();
}

void OfferStorageOwnerWatch::HandleCleared(StorageClearReason reason) {
  if (isDisposed_) return;
  try {
    if (reason == StorageClearReason::LogoutStarted) {
      onInvalidated_(EveryType);
    } else {
      subscription_.Rearm();
    }
  } catch (...) {
    OffersLog().Warn("An offers store could not follow the storage clear ({}). {}", base::NameOf(reason),
                     base::MessageOf(std::current_exception()));
  }
}

void OfferStorageOwnerWatch::Dispose() {
  isDisposed_ = true;
  StorageClearedSignal::Cleared().Remove<&OfferStorageOwnerWatch::HandleCleared>(this);
  subscription_.Dispose();
}

}  // namespace server
