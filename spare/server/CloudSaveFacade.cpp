/*
 * Holds back changes to the save until it is decided whether an older save is imported.
 * PrepareAsync syncs, reloads and tries to decide, DecideNowAsync decides with force, and both go
 * through DecideAsync, one at a time. Until Decide runs, MarkDirty only collects types in
 * heldDirty_, and both ways to flush return a failure. HoldUntilReload and EndSession make the
 * state undecided again and increase epoch_, by which a decision that is still under way notices
 * that it is out of date.
 */
#include "spare/server/CloudSaveFacade.h"

#include "server/storage/CloudStorageLogger.h"

namespace server {
using base::SharedTask;
using Gate = LegacySaveImport::Gate;
static constexpr const char* undecided = "Changes held until the import decision";

CloudSaveFacade::CloudSaveFacade(std::shared_ptr<IStorageService> storage, CloudSaveOptions options,
                                 std::shared_ptr<ILegacySaveReader> reader)
    : Options(options),
      storage_(base::Given(std::move(storage), "storage")),
      import_(reader ? std::make_shared<LegacySaveImport>(storage_, std::move(reader)) : nullptr),
      sync_(std::make_shared<CloudSaveSync>(storage_)) {}

// ---- the decision ----

SharedTask<> CloudSaveFacade::LoadLocalAsync(Token token) {
  return import_ ? import_->LoadLocalAsync(std::move(token)) : base::AllOf({});
}

SharedTask<bool> CloudSaveFacade::PrepareAsync(bool isAuthenticated, Token token) {
  const int session = session_;
  const bool isSynced = isAuthenticated && co_await sync_->RunAsync(token);
  if (session != session_) co_return isSynced;
  // Read after the sync, so that a HoldUntilReload during the sync does not void this decision;
  // EndSession does, through session_.
  const int epoch = epoch_;
  if (import_ && (isSynced || !isDecided_ || import_->NeedsReload())) co_await import_->ReloadAsync(token);
  co_await DecideAsync(false, epoch, token);
  co_return isSynced;
}

SharedTask<> CloudSaveFacade::DecideNowAsync(Token token) { return DecideAsync(true, epoch_, std::move(token)); }

SharedTask<> CloudSaveFacade::DecideAsync(bool force, int epoch, Token token) {
  co_await decisions_.Enter(token);
  // A shared_ptr calls its deleter even for a null pointer, so Leave runs on each way out,
  // exceptions included.
  const std::shared_ptr<void> inside(nullptr, [this](void*) { decisions_.Leave(); });
  if (isDecided_ || epoch != epoch_) co_return;
  const bool isOpen = import_ && !LegacySaveImport::IsDone();
  if (isOpen && !co_await DecideImportAsync(force, epoch, token)) co_return;
  // The epoch may have moved while the import was saved; deciding now would release changes that
  // are held for a reload.
  if (epoch == epoch_) Decide();
}

SharedTask<bool> CloudSaveFacade::DecideImportAsync(bool force, int epoch, Token token) {
  if (import_->NeedsReload() || (force && IsSynced())) co_await import_->ReloadAsync(token);
  const Gate gate = co_await import_->GetGateAsync(force, token);
  // With an unknown gate the question stays open and changes stay held.
  if (gate == Gate::Unknown || epoch != epoch_) co_return false;
  if (gate == Gate::AccountHasData || !import_->TryFill()) {
    LegacySaveImport::MarkDone();
    co_return true;
  }
  // Comes before the save, so that held changes are marked first. The second call, from
  // DecideAsync, does not raise the event again.
  Decide();
  co_await import_->SaveAsync(token);
  co_return true;
}

void CloudSaveFacade::Decide() {
  const bool isNew = !std::exchange(isDecided_, true);
  ReplayHeldDirty();
  if (isNew) DecisionTaken.Raise();
}

void CloudSaveFacade::HoldUntilReload() {
  isDecided_ = false;
  ++epoch_;
}
void CloudSaveFacade::EndSession() {
  HoldUntilReload();
  ++session_;
}

// ---- saving ----

void CloudSaveFacade::MarkDirty(StorageType type) {
  heldDirty_.insert(type);
  if (isDecided_) ReplayHeldDirty();
}

void CloudSaveFacade::ReplayHeldDirty() {
  std::erase_if(heldDirty_, [this](StorageType type) { return TryMarkDirty(type); });
}

bool CloudSaveFacade::TryMarkDirty(StorageType type) {
  const MarkDirtyStatus status = storage_->TryMarkDirty(type);
  // With these two statuses the type is dropped, with one warning per type; after other failures
  // it stays held for the next replay.
  const bool isImpossible = status == MarkDirtyStatus::CacheDisabled || status == MarkDirtyStatus::NotRegistered;
  if (isImpossible && refused_.insert(type).second) {
    CloudStorageLogger::Service().Warn("CloudSave: {} can't be saved ({}); check CloudStorageSettings", type.Name(),
                                       base::NameOf(status));
  }
  return isImpossible || status == MarkDirtyStatus::Marked;
}

FlushResult CloudSaveFacade::NotSaved(std::string reason, std::exception_ptr error) {
  return {.Status = FlushStatus::Failed, .ErrorMessage = std::move(reason), .Exception = std::move(error)};
}

SharedTask<FlushResult> CloudSaveFacade::CheckpointAsync(Token token) {
  if (!isDecided_) co_return NotSaved(undecided);
  ReplayHeldDirty();
  try {
    co_return co_await storage_->FlushDirty(token);
  } catch (const base::InvalidOperation& error) {
    co_return NotSaved(error.what(), std::current_exception());
  }
}

SharedTask<FlushResult> CloudSaveFacade::FlushNowAsync() {
  if (!isDecided_) co_return NotSaved(undecided);
  ReplayHeldDirty();
  SharedTask<FlushResult> flushing;
  try {
    flushing = storage_->FlushDirtyNow();
  } catch (const base::InvalidOperation& error) {
    co_return NotSaved(error.what(), std::current_exception());
  }
  // Outside the try, so an error while the flush is awaited reaches the caller, unlike in
  // CheckpointAsync.
  co_return co_await flushing;
}

}  // namespace server
