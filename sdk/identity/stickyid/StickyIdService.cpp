#include "sdk/identity/stickyid/StickyIdService.h"

#include <utility>

#include "base/MainThread.h"
#include "base/Time.h"
#include "sdk/core/Uuid.h"
#include "sdk/identity/IdentityLogger.h"

namespace game {
static constexpr const char* tag = "[BlockStoreBackedStorage]";

static sdk::LogCategory& Log() { return IdentityLogger::StickyId(); }

StickyIdService::StickyIdService(std::shared_ptr<IdentityPlugin> plugin, std::string firstId)
    : backup_(plugin),
      local_(plugin, [this] { backup_.RequestBackup(); }),
      blockStore_(plugin),
      newId_(std::move(firstId)) {}

bool StickyIdService::IsReady() {
  if (!base::MainThread::IsCurrent() || !local_.IsReady()) return false;
  const bool needsBlockStore = local_.Load().empty() || IsReconcilePending();
  return !needsBlockStore || HasBlockStoreAnswered();
}

StickyId StickyIdService::GetOrCreate() {
  if (!IsReady()) return {};
  if (const std::string id = Load(); !id.empty()) return {id, true};
  if (newId_.empty()) newId_ = sdk::NewUuid();
  const bool isPersisted = local_.Save(newId_);
  MirrorOnce(newId_);
  return {newId_, isPersisted};
}

std::string StickyIdService::Load() {
  if (!adoptedId_.empty()) return adoptedId_;
  const std::string local = local_.Load();
  if (local.empty()) return storedId_.empty() ? "" : AdoptStoredId();
  if (IsReconcilePending()) {
    isReconcilePending_ = false;
    if (isSilent_) {
      isMirrored_ = true;
      Log().Warn("{} Could not check the restored sticky id against Block Store; keeping it, retrying next launch.",
                 tag);
      return local;
    }
    if (!storedId_.empty() && storedId_ != local) return AdoptStoredId();
    backup_.MarkReconciled();
  }
  MirrorOnce(local);
  return local;
}

std::string StickyIdService::AdoptStoredId() {
  adoptedId_ = storedId_;
  isMirrored_ = true;
  backup_.RecordRestored();
  if (local_.Save(adoptedId_)) {
    backup_.MarkReconciled();
    Log().Info("{} Sticky id restored from Block Store.", tag);
  } else {
    Log().Error(
        "{} Sticky id restored from Block Store but NOT written to morvik_identity prefs; Block Store still holds it.",
        tag);
  }
  return adoptedId_;
}

void StickyIdService::MirrorOnce(const std::string& id) {
  if (!std::exchange(isMirrored_, true)) blockStore_.EnsureStored(id);
}

bool StickyIdService::IsReconcilePending() {
  if (!isReconcilePending_) isReconcilePending_ = blockStore_.IsAvailable() && backup_.LocalIdNeedsReconcile();
  return *isReconcilePending_;
}

bool StickyIdService::HasBlockStoreAnswered() {
  constexpr double patience = 5;
  using State = AndroidStickyIdBlockStore::State;
  if (hasAnswered_ || !blockStore_.IsAvailable()) return true;
  if (!askedAt_) {
    askedAt_ = base::Uptime();
    blockStore_.BeginRetrieve();
  }
  State state = blockStore_.RetrieveState();
  if (state == State::Found) {
    const std::optional<std::string> found = blockStore_.RetrievedId();
    storedId_ = found.value_or("");
    if (!found) state = local_.Load().empty() ? State::Pending : State::Failed;  // it is there, and must not be lost
  }
  const bool isWaiting = state == State::Idle || state == State::Pending;
  if (isWaiting && base::Uptime() - *askedAt_ < patience) return false;
  if (isWaiting) Log().Warn("{} Block Store did not answer within {}s; continuing without it.", tag, patience);
  isSilent_ = isWaiting || state == State::Failed;
  return hasAnswered_ = true;
}

bool StickyIdService::Reset() {
  if (!base::MainThread::IsCurrent()) return false;
  const bool isDeleted = local_.Delete();
  blockStore_.Delete();
  backup_.ForgetRestored();
  if (backup_.LocalIdNeedsReconcile()) backup_.MarkReconciled();
  for (std::string* id : {&newId_, &storedId_, &adoptedId_}) id->clear();
  hasAnswered_ = true;
  isSilent_ = isMirrored_ = false;
  isReconcilePending_ = false;
  return isDeleted;
}

}  // namespace game
