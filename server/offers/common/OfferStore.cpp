#include "server/offers/common/OfferStore.h"

#include <algorithm>

#include "server/offers/common/OffersLogger.h"

namespace server {

std::shared_ptr<OfferStore> OfferStore::Create(std::shared_ptr<IStorageService> storage, StorageType type) {
  const std::shared_ptr<OfferStore> store(new OfferStore(std::move(storage), type));
  const auto invalidated = [weak = std::weak_ptr(store), type](const std::vector<StorageType>& types) {
    const auto known = weak.lock();
    if (known && (types.empty() || std::ranges::find(types, type) != types.end())) known->Invalidate();
  };
  store->subscription_ = std::make_unique<StorageInvalidationSubscription>(store->storage_, invalidated);
  return store;
}

// ---- another player ----

std::int64_t OfferStore::Generation() const {
  const std::lock_guard lock(mutex_);
  return generation_;
}

void OfferStore::EnsureGeneration(std::int64_t expected) const {
  if (Generation() != expected) throw OffersStorageInvalidatedException();
}

void OfferStore::Invalidate() {
  {
    const std::lock_guard lock(mutex_);
    object_ = nullptr;
    ++generation_;
  }
  Invalidated.Raise();
}

void OfferStore::OnStorageCleared(StorageClearReason reason) {
  if (reason == StorageClearReason::LogoutStarted) Invalidate();
  if (reason != StorageClearReason::LogoutStarted) subscription_->Rearm();
}

base::SharedTask<> OfferStore::CloseAsync() {
  co_await turn_.Enter().Anywhere();
  subscription_->Dispose();
  Invalidated.RemoveAll();
  Invalidate();
  turn_.Leave();
}

// ---- the object ----

OfferStore::Object OfferStore::LoadedAny() const {
  const std::lock_guard lock(mutex_);
  return object_ && !object_->IsDeleted() ? object_ : nullptr;
}

base::SharedTask<OfferStore::Object> OfferStore::LoadAnyAsync(base::CancellationToken token) {
  std::int64_t generation = 0;
  {
    const std::lock_guard lock(mutex_);
    if (object_ && !object_->IsDeleted()) co_return object_;
    generation = generation_;
  }
  const Object loaded = co_await storage_->LoadAsync(type_, token).Anywhere();
  const std::lock_guard lock(mutex_);
  if (generation != generation_) throw OffersStorageInvalidatedException();
  co_return object_ = loaded;
}

base::SharedTask<> OfferStore::ChangeAnyAsync(std::int64_t generation, Change change) {
  co_await turn_.Enter().Anywhere();
  const base::SharedTask<> changing = ChangeInTurnAsync(generation, std::move(change));
  co_await base::Settled(changing).Anywhere();
  turn_.Leave();
  if (changing.Failure()) std::rethrow_exception(changing.Failure());
}

void OfferStore::ChangeAnyLater(Change change) {
  const base::SharedTask<> changing = ChangeAnyAsync(Generation(), std::move(change));
  changing.WhenEnded([changing] {
    const std::exception_ptr error = changing.Failure();
    if (error && !base::As<OffersStorageInvalidatedException>(error)) OffersLog().Warn("{}", base::MessageOf(error));
  });
}

base::SharedTask<> OfferStore::ChangeInTurnAsync(std::int64_t generation, Change change) {
  EnsureGeneration(generation);
  const Object object = co_await LoadAnyAsync({}).Anywhere();
  EnsureGeneration(generation);
  const std::string before = type_.ToJson(*object);
  {
    const std::lock_guard lock(object->Content());
    if (!change(*object)) co_return;
  }
  const base::SharedTask<FlushResult> writing = storage_->Flush(object);
  co_await base::Settled(writing).Anywhere();
  EnsureGeneration(generation);
  if (writing.HasSucceeded() && writing.Result().IsDurableOnDevice()) co_return;
  type_.FromJson(before, *object);
  const std::exception_ptr cause = writing.HasSucceeded() ? writing.Result().Exception : writing.Failure();
  throw base::InvalidOperation(type_.Name() + " could not be written: " + base::MessageOf(cause), cause);
}

}  // namespace server
