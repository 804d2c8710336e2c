/*
 * Decides whether the old save or the account's data wins, and carries out the import. ReloadAsync
 * records the stored object and its origin. GetGateAsync judges by them, and asks the server only
 * about an object that LoadLocalAsync has filled. A target must be loaded before TryFill and
 * SaveAsync use it.
 */
#include "spare/server/LegacySaveImport.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
using base::SharedTask;
using engine::Preferences;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

bool LegacySaveImport::IsDone() { return Preferences::GetInt(ImportedKey) == 1; }
void LegacySaveImport::MarkDone() {
  Preferences::Set(ImportedKey, 1);
  Preferences::Save();
}

SharedTask<bool> LegacySaveImport::ReloadAsync(Token token) {
  const LoadResult<IStorageObject> loaded = co_await storage_->LoadWithOriginAsync(reader_->TargetType(), token);
  target_ = loaded.Object;
  origin_ = loaded.Origin;
  co_return loaded.IsNewDefault();
}

bool LegacySaveImport::TryFill() {
  // LoadLocalAsync has put the old save into this object already; a second read could overwrite
  // what the player has changed since.
  if (target_ == filled_) return true;
  const std::lock_guard lock(target_->Content());
  return reader_->TryRead(*target_);
}

SharedTask<> LegacySaveImport::LoadLocalAsync(Token token) {
  const bool isNew = co_await ReloadAsync(token);
  // Set only after a successful read. GetGateAsync compares this pointer with the target to tell a
  // mere copy of the old save from stored progress.
  if (isNew && !IsDone() && TryFill()) filled_ = target_;
}

LegacySaveImport::Gate LegacySaveImport::Warn(const std::string& message, Gate gate) {
  // Only the latest message is remembered: a reason that repeats is logged once, but A, B, A gives
  // three lines.
  if (std::exchange(lastWarning_, message) != message) Log().Warn("{}", message);
  return gate;
}

SharedTask<LegacySaveImport::Gate> LegacySaveImport::GetGateAsync(bool force, Token token) {
  const Gate open = force ? Gate::Import : Gate::Unknown;
  if (origin_ == LoadOrigin::Server) co_return Gate::AccountHasData;
  if (origin_ == LoadOrigin::DefaultNoServerData) co_return Gate::Import;
  if (origin_ != LoadOrigin::Local) co_return open;
  // A local object that was not filled from the old save holds progress of its own, which an
  // import would replace.
  if (target_ != filled_) co_return Gate::AccountHasData;
  if (!storage_->IsSynced()) co_return open;
  co_return co_await ImportUnlessServerHasItAsync(force, token);
}

// Whether the server's copy is the old save that a synchronization has uploaded already. It must not replace the
// progress that the player has made since the upload.
static bool IsSentByUs(const IStorageObject& server, const IStorageObject& target) {
  const std::lock_guard lock(target.Content());
  return !target.AncestorHash.empty() && target.AncestorHash == server.AncestorHash;
}

SharedTask<LegacySaveImport::Gate> LegacySaveImport::ImportUnlessServerHasItAsync(bool force, Token token) {
  const Gate open = force ? Gate::Import : Gate::Unknown;
  bool serverHasRow = false;
  std::exception_ptr failure;
  try {
    std::shared_ptr<IStorageObject> server;
    // The second round fetches the server's copy anew, since the first may be outdated. Only after
    // SaveFailed is the same copy tried again without a fetch.
    for (int tries = 0; tries < 2; ++tries) {
      if (!server) server = co_await storage_->FetchRemoteAsync(reader_->TargetType(), token);
      if (!server) co_return Gate::Import;
      // From here on, an exception gives Unknown even with `force`: the account is known to have
      // data that an import could replace.
      serverHasRow = true;
      if (IsSentByUs(*server, *target_)) co_return Gate::Import;
      const AdoptOutcome outcome = co_await storage_->AdoptRemoteAsync(server, token);
      if (outcome == AdoptOutcome::Adopted) {
        // The server's copy is adopted by now, so a failed reload does not change the answer. Only
        // a cancellation is passed on.
        const auto reloading = co_await base::Settled(ReloadAsync(token));
        if (reloading.WasCancelled()) std::rethrow_exception(reloading.Failure());
        if (reloading.Failure()) {
          Log().Warn("CloudSave: reloading the adopted object failed: {}", base::MessageOf(reloading.Failure()));
        }
        co_return Gate::AccountHasData;
      }
      if (outcome == AdoptOutcome::KeptByWriteGuard) {
        co_return Warn(force ? "CloudSave: the write guard kept the legacy fill; importing it"
                             : "CloudSave: the write guard kept the legacy fill; decision postponed",
                       open);
      }
      if (outcome == AdoptOutcome::AccountChanged) {
        co_return Warn("CloudSave: the account changed while adopting the server copy; decision postponed",
                       Gate::Unknown);
      }
      if (outcome == AdoptOutcome::WriteGuardFailed) {
        co_return Warn("CloudSave: the write guard threw while comparing the server copy; decision postponed",
                       Gate::Unknown);
      }
      if (outcome != AdoptOutcome::SaveFailed) server = nullptr;
    }
    co_return Warn("CloudSave: the server copy could not be adopted twice; decision postponed", Gate::Unknown);
  } catch (...) {
    failure = std::current_exception();
  }
  if (base::As<base::Cancelled>(failure)) std::rethrow_exception(failure);
  const std::string why = base::MessageOf(failure);
  if (serverHasRow)
    co_return Warn("CloudSave: could not adopt the server copy: " + why + "; decision postponed", Gate::Unknown);
  co_return Warn("CloudSave: could not read the server before the legacy import: " + why, open);
}

SharedTask<> LegacySaveImport::SaveAsync(Token token) {
  // As a coroutine, the lambda also puts an exception that FlushMany throws at once into its task,
  // where Settled can collect it.
  const auto save = [this, &token]() -> SharedTask<FlushResult> {
    co_return co_await storage_->FlushMany({target_}, token);
  };
  const auto saving = co_await base::Settled(save());  // also fails if the object was deleted in the meantime
  if (saving.WasCancelled()) std::rethrow_exception(saving.Failure());
  if (saving.Failure()) {
    Log().Warn("CloudSave: legacy import not saved, retrying next launch: {}", base::MessageOf(saving.Failure()));
    co_return;
  }
  const FlushResult result = saving.Result();
  // Either outcome ends the import even if nothing is durable on the device. Otherwise the
  // preference stays unset, and the next start may import again.
  const bool isDecided = std::ranges::any_of(result.Outcomes, [](const auto& one) {
    return one.second == FlushKeyOutcome::ServerCopyAdopted ||
           one.second == FlushKeyOutcome::RejectedSequenceOutOfOrder;
  });
  if (result.IsDurableOnDevice() || isDecided) co_return MarkDone();
  Log().Warn("CloudSave: legacy import not saved ({}), retrying next launch", base::NameOf(result.Status));
}

}  // namespace server
