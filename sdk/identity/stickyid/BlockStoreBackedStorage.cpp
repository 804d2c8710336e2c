#include "sdk/identity/stickyid/BlockStoreBackedStorage.h"

#include <utility>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Time.h"
#include "sdk/identity/IdentityLogger.h"

namespace sdk {
using State = StickyIdBlockStoreState;

static LogCategory& Log() { return IdentityLogger::StickyId(); }

BlockStoreBackedStorage::BlockStoreBackedStorage(std::shared_ptr<IStickyIdStorage> local,
                                                 std::shared_ptr<IStickyIdBlockStore> blockStore,
                                                 std::shared_ptr<IStickyIdRestoreState> restoreState,
                                                 std::function<double()> clock, double retrieveTimeoutSeconds)
    : local_(base::Given(std::move(local), "local")),
      blockStore_(base::Given(std::move(blockStore), "blockStore")),
      restoreState_(base::Given(std::move(restoreState), "restoreState")),
      clock_(clock ? std::move(clock) : base::Uptime),
      retrieveTimeoutSeconds_(retrieveTimeoutSeconds) {}

bool BlockStoreBackedStorage::IsReconcilePending() {
  if (!isReconcilePending_) isReconcilePending_ = blockStore_->IsAvailable() && restoreState_->LocalIdNeedsReconcile();
  return *isReconcilePending_;
}

// An id that exists but cannot be read now is not an answer: it would be taken for missing, and overwritten.
bool BlockStoreBackedStorage::HasAnswer() {
  try {
    const State state = blockStore_->RetrieveState();
    if (state == State::Found) retrievedId_ = blockStore_->RetrievedId();
    answer_ = state;
  } catch (...) {
    if (!std::exchange(isFailureLogged_, true)) {
      Log().Warn("[BlockStoreBackedStorage] The Block Store's id cannot be read yet: {}",
                 base::MessageOf(std::current_exception()));
    }
  }
  return answer_ == State::Found || answer_ == State::Empty || answer_ == State::Failed;
}

bool BlockStoreBackedStorage::IsBlockStoreSettled() {
  if (isBlockStoreSettled_) return true;
  if (!blockStore_->IsAvailable()) return isBlockStoreSettled_ = true;
  if (!retrieveStartedAt_) {
    retrieveStartedAt_ = clock_();
    blockStore_->BeginRetrieve();
  }
  if (HasAnswer()) return isBlockStoreSettled_ = true;
  if (clock_() - *retrieveStartedAt_ < retrieveTimeoutSeconds_) return false;
  Log().Warn("[BlockStoreBackedStorage] Block Store did not answer within {0}s; continuing without it.",
             retrieveTimeoutSeconds_);
  isAnswerDiscarded_ = true;
  return isBlockStoreSettled_ = true;
}

bool BlockStoreBackedStorage::IsReady() {
  if (!local_->IsReady()) return false;
  const bool needsBlockStore = base::IsBlank(local_->Load()) || IsReconcilePending();
  return !needsBlockStore || IsBlockStoreSettled();
}

std::string BlockStoreBackedStorage::Load() {
  const std::string local = local_->Load();
  if (!adoptedId_.empty() && local != adoptedId_) return adoptedId_;  // the adopted id could not be written
  if (!local_->IsReady()) return local;  // an id from the Block Store could not be saved now
  if (base::IsBlank(local)) return Restore();
  if (IsReconcilePending()) return Reconcile(local);
  MirrorOnce(local);
  return local;
}

std::string BlockStoreBackedStorage::Restore() {
  if (!IsBlockStoreSettled() || isAnswerDiscarded_ || answer_ != State::Found) return "";
  if (base::IsBlank(retrievedId_)) return "";
  adoptedId_ = retrievedId_;
  isMirrored_ = true;
  blockStore_->RecordRestored();
  if (local_->Save(adoptedId_)) {
    Log().Info("[BlockStoreBackedStorage] Sticky id restored from Block Store.");
  } else {
    Log().Error(
        "[BlockStoreBackedStorage] Sticky id restored from Block Store but NOT written to morvik_identity prefs; Block "
        "Store still holds it.");
  }
  return adoptedId_;
}

std::string BlockStoreBackedStorage::Reconcile(const std::string& local) {
  if (!IsBlockStoreSettled()) return local;
  isReconcilePending_ = false;
  if (answer_ == State::Failed || isAnswerDiscarded_) {
    isMirrored_ = true;
    Log().Warn(
        "[BlockStoreBackedStorage] Could not check the restored sticky id against Block Store; keeping it, retrying "
        "next launch.");
    return local;
  }
  if (answer_ != State::Found || base::IsBlank(retrievedId_) || retrievedId_ == local) {
    restoreState_->MarkReconciled();
    MirrorOnce(local);
    return local;
  }
  adoptedId_ = retrievedId_;
  isMirrored_ = true;
  if (local_->Save(adoptedId_)) {
    restoreState_->MarkReconciled();
    blockStore_->RecordRestored();
    Log().Info("[BlockStoreBackedStorage] Restored sticky id differed from Block Store; using the Block Store id.");
  } else {
    Log().Error(
        "[BlockStoreBackedStorage] Block Store id replaces the restored sticky id but was NOT written to "
        "morvik_identity prefs; retrying next launch.");
  }
  return adoptedId_;
}

void BlockStoreBackedStorage::MirrorOnce(const std::string& id) {
  if (!std::exchange(isMirrored_, true) && blockStore_->IsAvailable()) blockStore_->EnsureStored(id);
}

bool BlockStoreBackedStorage::Save(const std::string& id) {
  const bool isSaved = local_->Save(id);
  if (isSaved) adoptedId_.clear();
  if (blockStore_->IsAvailable()) blockStore_->EnsureStored(id);
  isMirrored_ = true;
  return isSaved;
}

bool BlockStoreBackedStorage::Delete() {
  const bool isDeleted = local_->Delete();
  if (blockStore_->IsAvailable()) blockStore_->Delete();
  isMirrored_ = false;
  isBlockStoreSettled_ = isAnswerDiscarded_ = true;
  adoptedId_.clear();
  isReconcilePending_ = false;
  if (restoreState_->LocalIdNeedsReconcile()) restoreState_->MarkReconciled();
  return isDeleted;
}

}  // namespace sdk
