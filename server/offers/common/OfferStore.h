#pragma once
#include "base/SharedSemaphore.h"
#include "server/offers/common/OfferStorageOwnerWatch.h"

namespace server {

// The player who owned what was to be read or written has gone.
struct OffersStorageInvalidatedException : base::InvalidOperation {
  explicit OffersStorageInvalidatedException(bool wasWriting = false)
      : InvalidOperation("The storage has dropped what belongs to the offers."), WasWriting(wasWriting) {}
  bool WasWriting;  // it was on its way to the disk, and nobody knows whether it got there
};

// One stored object of the offers. What it has belongs to a player and matters to him, so a change counts only once it
// is on the disk, and is never written over something that could not be read. From any thread.
class OfferStore : public std::enable_shared_from_this<OfferStore> {
 public:
  // What cannot be written is told with `failureText`, which ends in "Flush status: ".
  static std::shared_ptr<OfferStore> Create(std::shared_ptr<IStorageService> storage, StorageType type,
                                            std::function<std::string()> currentUserId, std::string failureText);

  // Grows each time the player's data is dropped. Work that began earlier must not end in publishing or writing.
  std::int64_t InvalidationGeneration() const;
  base::SharedEvent<void()> Invalidated{"Invalidated"};
  void Rearm() { ownerWatch_->Rearm(); }  // notices another player now, and not only with the next reading or writing

  // The live object, which is read with its lock held. Ends at once when it is there already.
  template <class T>
  base::SharedTask<std::shared_ptr<T>> LoadAsync(base::CancellationToken token = {}) {
    co_return std::dynamic_pointer_cast<T>(co_await LoadAnyAsync(std::move(token)).Anywhere());
  }

  // A copy of a part of it.
  template <class T>
  base::SharedTask<T> ReadAsync(base::CancellationToken token = {}) {
    const Object object = co_await LoadAnyAsync(std::move(token)).Anywhere();
    const std::lock_guard lock(object->Content());
    co_return dynamic_cast<const T&>(*object);
  }

  // The object, if it is there already.
  template <class T>
  std::shared_ptr<T> Loaded() const {
    return std::dynamic_pointer_cast<T>(LoadedAny());
  }

  // Changes the object and writes it, one change after another. The function is called with the object's lock held and
  // answers whether there is anything to write. When this fails, the object is as before.
  template <class T>
  base::SharedTask<> ChangeAsync(std::int64_t generation, std::function<bool(T&)> change) {
    return ChangeAnyAsync(generation, [change](IStorageObject& object) { return change(dynamic_cast<T&>(object)); });
  }

  // The same in the background, for what the server will tell again. `what` is for the log: "record the offers".
  template <class T>
  void ChangeLater(std::string what, std::function<void(T&)> change) {
    ChangeAnyLater(std::move(what), [change](IStorageObject& object) {
      change(dynamic_cast<T&>(object));
      return true;
    });
  }

  // Unless the task has failed for a change of the player before anything was written.
  static void LogFailure(const base::AnySharedTask& task, const std::string& what);

  base::SharedTask<> CloseAsync();  // after what is being written; nothing more is read or written

 private:
  using Object = std::shared_ptr<IStorageObject>;
  using Change = std::function<bool(IStorageObject&)>;
  OfferStore(std::shared_ptr<IStorageService> storage, StorageType type, std::string failureText)
      : storage_(std::move(storage)), type_(type), failureText_(std::move(failureText)) {}
  Object LoadedAny() const;
  base::SharedTask<Object> LoadAnyAsync(base::CancellationToken token);
  base::SharedTask<> ChangeAnyAsync(std::int64_t generation, Change change);
  void ChangeAnyLater(std::string what, Change change);
  base::SharedTask<> ChangeInTurnAsync(std::int64_t generation, Change change);
  void EnsureGeneration(std::int64_t expected, bool isWriting = false) const;
  void HandleStorageInvalidated(const std::vector<StorageType>& types);

  const std::shared_ptr<IStorageService> storage_;
  const StorageType type_;
  const std::string failureText_;
  std::shared_ptr<OfferStorageOwnerWatch> ownerWatch_;
  base::SharedSemaphore turn_{1};
  mutable std::mutex mutex_;
  Object object_;  // none until it is needed
  std::int64_t generation_ = 0;
  bool isClosed_ = false;
};

}  // namespace server
