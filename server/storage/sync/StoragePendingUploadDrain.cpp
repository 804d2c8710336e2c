#include "server/storage/sync/StoragePendingUploadDrain.h"

#include <algorithm>

#include "base/Errors.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/sync/StorageFlushOutcomes.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

FreeTask<> StoragePendingUploadDrain::TryDrainPendingUploadsAsync(bool waits, Token token) {
  if (!gate_.TryEnter()) {
    if (!waits) {
      Log().Debug("Pending-upload drain already running; skipping this one.");
      co_return;
    }
    co_await gate_.Enter(token);
  }
  const std::shared_ptr<void> inside(nullptr, [this](void*) { gate_.Leave(); });
  const auto draining = co_await base::Settled(DrainPendingUploadsAsync(waits, token));
  if (!draining.Failure()) co_return;
  Log().Warn("Pending-upload drain aborted; keys remain marked for a later retry. Error: {}",
             base::MessageOf(draining.Failure()));
}

// Data that an earlier run has saved but not uploaded was marked when the player signed in.
std::set<std::string> StoragePendingUploadDrain::CollectPendingUploadKeys(bool ledgerOnly) const {
  if (ledgerOnly) return core_.owed.Snapshot();
  for (const std::string& key : core_.types.KeyScope()) {
    const StorageObjectRef live = core_.cache.Find(core_.types.Find(key)->Type);
    const bool isChanged = live && StorageAncestorHash::HasAgreed(*live) && !StorageAncestorHash::LocalUnchanged(*live);
    if (isChanged) core_.MarkPendingUpload(key);
  }
  return core_.owed.Snapshot();
}

FreeTask<> StoragePendingUploadDrain::DrainPendingUploadsAsync(bool ledgerOnly, Token token) {
  std::vector<StorageObjectRef> objects;
  for (const std::string& key : CollectPendingUploadKeys(ledgerOnly)) {
    if (core_.held.Contains(key)) continue;
    const auto loading = co_await base::Settled(storage_.LoadAsync(core_.types.Find(key)->Type, token));
    // The other loads would fail, too.
    const bool isShut = base::As<StorageNotReadyException>(loading.Failure()) != nullptr;
    if (isShut || MustPass(loading.Failure())) std::rethrow_exception(loading.Failure());
    if (loading.Failure()) {
      Log().Warn("Skipping pending-upload drain for {}: {}", key, base::MessageOf(loading.Failure()));
      continue;
    }
    const StorageObjectRef object = loading.Result();
    if (object->IsDeleted() || core_.IsOnServer(key, *object)) {
      core_.ClearPendingUpload(key);
    } else {
      objects.push_back(object);
    }
  }
  // In one call if possible, so that an unwritable file does not stop the other objects. Without batching FlushMany
  // refuses larger numbers.
  const std::ptrdiff_t most = core_.settings.enableFlushBatching ? std::ssize(objects) : IStorageService::mostAtOnce;
  for (auto at = objects.begin(); at != objects.end();) {
    const auto end = at + std::min(most, objects.end() - at);
    const FlushResult result = co_await storage_.FlushMany({at, end}, token);
    if (!StorageFlushOutcomes::IsSuccessful(result.Status)) {
      Log().Warn("Pending-upload drain finished with {}: {}", base::NameOf(result.Status), result.ErrorMessage);
    }
    at = end;
  }
}

}  // namespace server
