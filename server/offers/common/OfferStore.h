#pragma once
#include "base/SharedSemaphore.h"
#include "server/offers/common/OfferStorageOwnerWatch.h"

namespace server {

// Thrown if the data to be read or written belonged to a player who has left, or if the store is closed.
struct OffersStorageInvalidatedException : base::InvalidOperation {
  explicit OffersStorageInvalidatedException(bool wasWriting = false)
      : InvalidOperation("The stored offers belong to another player now, or the storage is closed."),
        WasWriting(wasWriting) {}
  bool WasWriting;  // true if a write was under way; it is unknown whether it has reached the disk
};

// One stored object of the offers. Its data belongs to a player and must not be lost: a change counts only once it is
// on the disk, and a file that could not be read is never overwritten. Thread-safe.
class OfferStore : public std::enable_shared_from_this<OfferStore> {
 public:
  // `failureText` begins the message of a failed write; it must end in "Flush status: ".
  static std::shared_ptr<OfferStore> Create(std::shared_ptr<IStorageService> storage, StorageType type,
                                            std::function<std::string()> currentUserId, std::string failureText);

  // Incremented whenever the player's data is dropped. Work that began at an earlier generation must neither publish
  // nor write its result.
  std::int64_t InvalidationGeneration() const;
  base::SharedEvent<void()> Invalidated{"Invalidated"};
  void Rearm() { ownerWatch_->Rearm(); }  // checks for another player now, without waiting for the next read or write

  // Returns the live object; lock it to read it. Completes at once if the object is loaded.
  template <class T>
  base::FreeTask<std::shared_ptr<T>> LoadAsync(base::CancellationToken token = {}) {
    co_return std::dynamic_pointer_cast<T>(co_await LoadAnyAsync(std::move(token)));
  }

  // Returns a copy of the object as a T: the class of the object, or a base class of it.
  template <class T>
  base::FreeTask<T> ReadAsync(base::CancellationToken token = {}) {
    const Object object = co_await LoadAnyAsync(std::move(token));
    const std::lock_guard lock(object->Content());
    co_return dynamic_cast<const T&>(*object);
  }

  // Returns the object, or null if it is not loaded.
  template <class T>
  std::shared_ptr<T> Loaded() const {
    return std::dynamic_pointer_cast<T>(LoadedAny());
  }

  // Changes the object and writes it. Changes run one after another. `change` is called with the object's lock held,
  // and returns whether there is anything to write. If `change` or the write fails, the object is restored.
  template <class T>
  base::FreeTask<> ChangeAsync(std::int64_t generation, std::function<bool(T&)> change) {
    return ChangeAnyAsync(generation, [change](IStorageObject& object) { return change(dynamic_cast<T&>(object)); });
  }

  // Does the same in the background. Use it only for data that the server will send again. `what` completes the log
  // line for a failure: "record the offers".
  template <class T>
  void ChangeLater(std::string what, std::function<void(T&)> change) {
    ChangeAnyLater(std::move(what), [change](IStorageObject& object) {
      change(dynamic_cast<T&>(object));
      return true;
    });
  }

  // Logs the failure of a task, unless the player has changed before anything was written.
  static void LogFailure(const base::AnySharedTask& task, const std::string& what);

  base::FreeTask<> CloseAsync();  // waits for writes under way; nothing is read or written after that

 private:
  using Object = std::shared_ptr<IStorageObject>;
  using Change = std::function<bool(IStorageObject&)>;
  OfferStore(std::shared_ptr<IStorageService> storage, StorageType type, std::string failureText)
      : storage_(std::move(storage)), type_(type), failureText_(std::move(failureText)) {}
  Object LoadedAny() const;
  base::FreeTask<Object> LoadAnyAsync(base::CancellationToken token);
  base::FreeTask<> ChangeAnyAsync(std::int64_t generation, Change change);
  void ChangeAnyLater(std::string what, Change change);
  base::FreeTask<> ChangeInTurnAsync(std::int64_t generation, Change change);
  void EnsureGeneration(std::int64_t expected, bool isWriting = false) const;
  void HandleStorageInvalidated(const std::vector<StorageType>& types);

  const std::shared_ptr<IStorageService> storage_;
  const StorageType type_;
  const std::string failureText_;
  std::shared_ptr<OfferStorageOwnerWatch> ownerWatch_;
  base::SharedSemaphore turn_{1};
  mutable std::mutex mutex_;
  Object object_;  // null until first needed
  std::int64_t generation_ = 0;
  bool isClosed_ = false;
};

}  // namespace server
