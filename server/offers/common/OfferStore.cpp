#include "server/offers/common/OfferStore.h"

#include <algorithm>

#include "server/offers/common/OffersLogger.h"

namespace server {

std::shared_ptr<OfferStore> OfferStore::Create(std::shared_ptr<IStorageService> storage, StorageType type,
                                               std::function<std::string()> currentUserId, std::string failureText) {
  const std::shared_ptr<OfferStore> store(new OfferStore(storage, type, std::move(failureText)));
  const auto invalidated = [weak = std::weak_ptr(store)](const std::vector<StorageType>& types) {
    if (const auto known = weak.lock()) known->HandleStorageInvalidated(types);
  };
  store->ownerWatch_ = OfferStorageOwnerWatch::Create(std::move(storage), invalidated, std::move(currentUserId));
  return store;
}

// ---- change of the player ----

std::int64_t OfferStore::InvalidationGeneration() const {
  const std::lock_guard lock(mutex_);
  return generation_;
}

void OfferStore::EnsureGeneration(std::int64_t expected, bool isWriting) const {
  if (InvalidationGeneration() != expected) throw OffersStorageInvalidatedException(isWriting);
}

void OfferStore::HandleStorageInvalidated(const std::vector<StorageType>& types) {
  if (!types.empty() && std::ranges::find(types, type_) == types.end()) return;
  {
    const std::lock_guard lock(mutex_);
    object_ = nullptr;
    ++generation_;
  }
  Invalidated.Raise();
}

base::FreeTask<> OfferStore::CloseAsync() {
  co_await turn_.Enter();
  ownerWatch_->Dispose();
  Invalidated.RemoveAll();
  {
    const std::lock_guard lock(mutex_);
    isClosed_ = true;
  }
  HandleStorageInvalidated(OfferStorageOwnerWatch::EveryType);
  turn_.Leave();
}

// ---- the object ----

OfferStore::Object OfferStore::LoadedAny() const {
  const std::lock_guard lock(mutex_);
  return object_ && !object_->IsDeleted() ? object_ : nullptr;
}

base::FreeTask<OfferStore::Object> OfferStore::LoadAnyAsync(base::CancellationToken token) {
  Rearm();
  std::int64_t generation = 0;
  {
    const std::lock_guard lock(mutex_);
    if (isClosed_) throw OffersStorageInvalidatedException();
    if (object_ && !object_->IsDeleted()) co_return object_;
    generation = generation_;
  }
  const Object loaded = co_await storage_->LoadAsync(type_, token);
  const std::lock_guard lock(mutex_);
  if (generation != generation_) throw OffersStorageInvalidatedException();
  co_return object_ = loaded;
}

base::FreeTask<> OfferStore::ChangeAnyAsync(std::int64_t generation, Change change) {
  co_await turn_.Enter();
  const auto changing = co_await base::Settled(ChangeInTurnAsync(generation, std::move(change)));
  turn_.Leave();
  if (changing.Failure()) std::rethrow_exception(changing.Failure());
}

void OfferStore::ChangeAnyLater(std::string what, Change change) {
  const base::SharedTask<> changing = ChangeAnyAsync(InvalidationGeneration(), std::move(change));
  changing.WhenEnded([changing, what] { LogFailure(changing, what); });
}

void OfferStore::LogFailure(const base::AnySharedTask& task, const std::string& what) {
  const std::exception_ptr error = task.Failure();
  if (task.WasCancelled()) {
    OffersLog().Info("Cancelled while trying to {}.", what);
  } else if (const auto* gone = base::As<OffersStorageInvalidatedException>(error);
             error && (!gone || gone->WasWriting)) {
    OffersLog().Warn("Could not {}: {}", what, base::Describe(error));
  }
}

base::FreeTask<> OfferStore::ChangeInTurnAsync(std::int64_t generation, Change change) {
  EnsureGeneration(generation);
  const Object object = co_await LoadAnyAsync({});
  EnsureGeneration(generation);
  const std::string before = type_.ToJson(*object);
  try {
    const std::lock_guard lock(object->Content());
    if (!change(*object)) co_return;
  } catch (...) {  // the change may be half done
    type_.FromJson(before, *object);
    throw;
  }
  const auto writing = co_await base::Settled(storage_->Flush(object));
  EnsureGeneration(generation, true);
  // Data that is on the disk counts regardless of the status, since the next start would load it.
  if (writing.HasSucceeded() && writing.Result().IsDurableOnDevice()) co_return;
  type_.FromJson(before, *object);
  if (writing.WasCancelled()) std::rethrow_exception(writing.Failure());
  if (writing.Failure()) throw base::InvalidOperation(failureText_ + "unknown.", writing.Failure());
  const FlushResult result = writing.Result();
  throw base::InvalidOperation(failureText_ + base::NameOf(result.Status) + ".", result.Exception);
}

}  // namespace server
