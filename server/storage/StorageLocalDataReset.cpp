#include "server/storage/StorageLocalDataReset.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

base::FreeTask<> StorageLocalDataReset::ClearAndResyncAsync(Step wipe, std::function<void()> reattach, Step resync) {
  const auto wiping = co_await base::Settled(sdk::InvokeAsync(std::move(wipe)));
  if (const std::exception_ptr error = wiping.Failure()) {
    if (base::As<base::Cancelled>(error)) {
      Log().Debug("ClearAllLocalDataAsync: the local wipe was cancelled.");
    } else {
      Log().Exception(error,
                      "ClearAllLocalDataAsync: the local wipe failed, so the previous data may still be on disk");
    }
  }
  try {
    reattach();
  } catch (...) {
    Log().Exception(std::current_exception(), "ClearAllLocalDataAsync: re-attaching the sync bootstrap failed");
  }
  const auto syncing = co_await base::Settled(sdk::InvokeAsync(std::move(resync)));
  const std::exception_ptr error = syncing.Failure();
  if (!error) co_return;
  if (base::As<base::Cancelled>(error)) {
    Log().Debug("ClearAllLocalDataAsync: the resync was cancelled.");
  } else if (TransientNetworkFailure::IsOffline(error)) {
    Log().Info(
        "ClearAllLocalDataAsync: the device is offline, so the local data stays empty until the next sync. Call "
        "IStorageService.EnsureSyncedAsync once online before reading saves.");
  } else {
    Log().Warn(
        "ClearAllLocalDataAsync: the resync failed, so the local data stays empty until the next sync. Call "
        "IStorageService.EnsureSyncedAsync before reading saves. {}",
        base::Describe(error));
  }
}

}  // namespace server
