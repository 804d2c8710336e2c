#include "server/storage/sync/StoragePendingUploadDrain.h"

#include <algorithm>

#include "base/Errors.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/sync/StorageFlushOutcomes.h"

namespace server {
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

SharedTask<> StoragePendingUploadDrain::TryDrainPendingUploadsAsync(bool waits, Token token) {
  if (!gate_.TryEnter()) {
    if (!waits) {
      Log().Debug("Pending-upload drain already running; skipping this one.");
      co_return;
    }
    co_await gate_.Enter(token).Anywhere();
  }
  const std::shared_ptr<void> inside(nullptr, [this](void*) { gate_.Leave(); });
  const SharedTask<> draining = DrainPendingUploadsAsync(token);
  co_await base::Settled(draining).Anywhere();
  if (!draining.Failure()) co_return;
  Log().Warn("Pending-upload drain aborted; keys remain marked for a later retry. Error: {}",
             base::MessageOf(draining.Failure()));
}

SharedTask<> StoragePendingUploadDrain::DrainPendingUploadsAsync(Token token) {
  std::vector<StorageObjectRef> objects;
  for (const std::string& key : core_.owed.Snapshot()) {
    if (core_.held.Contains(key)) continue;
    const SharedTask<StorageObjectRef> loading = storage_.LoadAsync(core_.types.Find(key)->Type, token);
    co_await base::Settled(loading).Anywhere();
    if (MustPass(loading.Failure())) std::rethrow_exception(loading.Failure());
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
  for (auto at = objects.begin(); at != objects.end();) {
    const auto end = at + std::min<std::ptrdiff_t>(IStorageService::mostAtOnce, objects.end() - at);
    const FlushResult result = co_await storage_.FlushMany({at, end}, token).Anywhere();
    if (!StorageFlushOutcomes::IsSuccessful(result.Status)) {
      Log().Warn("Pending-upload drain finished with {}: {}", base::NameOf(result.Status), result.ErrorMessage);
    }
    at = end;
  }
}

}  // namespace server
