#include "server/storage/IStorageService.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"

namespace server {
using base::CancellationToken;
using base::FreeTask;
using base::SharedTask;

// These coroutines take copies as parameters, since an implementation of the interface may be destroyed during the
// call. They also turn exceptions of the call into failures of the task.
static FreeTask<std::shared_ptr<IStorageObject>> FirstOf(SharedTask<IStorageService::Objects> reading,
                                                         StorageType type) {
  co_await base::Settled(reading);
  if (base::As<base::FileNotFound>(reading.Failure())) co_return nullptr;
  const IStorageService::Objects objects = reading.Result();
  const auto found = objects.find(type);
  co_return found == objects.end() ? nullptr : found->second;
}

static FreeTask<LoadResult<IStorageObject>> OfUnknownOrigin(SharedTask<std::shared_ptr<IStorageObject>> loading) {
  co_return {.Object = co_await loading};
}

FreeTask<LoadResult<IStorageObject>> IStorageService::LoadWithOriginAsync(StorageType type, CancellationToken token) {
  return OfUnknownOrigin(sdk::InvokeAsync([&] { return LoadAsync(type, std::move(token)); }));
}

FreeTask<> IStorageService::LoadManyAsync(std::vector<StorageType>, CancellationToken) { co_return; }

FreeTask<std::shared_ptr<IStorageObject>> IStorageService::FetchRemoteAsync(StorageType type, CancellationToken token) {
  return FirstOf(sdk::InvokeAsync([&] { return GetObjectsAsync({type}, false, false, std::move(token)); }), type);
}

FreeTask<AdoptOutcome> IStorageService::AdoptRemoteAsync(std::shared_ptr<IStorageObject>, CancellationToken) {
  return base::FailedTask<AdoptOutcome>(std::make_exception_ptr(
      base::NotSupported("Implemented by the SDK's IStorageService; a custom implementation must override it.")));
}

MarkDirtyStatus IStorageService::TryMarkDirty(StorageType type) {
  try {
    MarkDirty(type);
    return MarkDirtyStatus::Marked;
  } catch (const StorageNotReadyException& error) {
    if (error.Reason == StorageNotReadyReason::ShutDown) return MarkDirtyStatus::ShutDown;
    return error.Reason == StorageNotReadyReason::Wiping ? MarkDirtyStatus::Wiping : MarkDirtyStatus::Unspecified;
  } catch (const base::InvalidOperation& error) {
    const bool isUnknown = std::string_view(error.what()).starts_with("No key registered");
    return isUnknown ? MarkDirtyStatus::NotRegistered : MarkDirtyStatus::Unspecified;
  }
}

}  // namespace server
