#include "server/accounts/UnsyncedChangesBeforeLogout.h"

#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/session/IUnsyncedChangesSource.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

static base::SharedTask<> AskToUpload(std::shared_ptr<IUnsyncedChangesSource> source, base::CancellationToken token) {
  if (const base::SharedTask<> uploading = source->UploadBeforeLogoutAsync(token)) co_await uploading.Anywhere();
}

base::SharedTask<> UnsyncedChangesBeforeLogout::UploadAsync(std::int64_t milliseconds, base::CancellationToken token) {
  const auto source = sdk::MorvikTevlaServices::TryGet<IUnsyncedChangesSource>();
  if (!source) co_return;
  const base::CancellationSource limit({token});
  limit.CancelAfter(milliseconds);
  const base::SharedTask<> uploading = AskToUpload(source, limit.Token());
  co_await base::Settled(uploading).Anywhere();
  if (uploading.WasCancelled()) {
    NakamaLogger::Auth().Info(
        "Uploading unsynced changes before logout was cancelled or timed out; proceeding with logout");
  } else if (uploading.HasFailed()) {
    NakamaLogger::Auth().Exception(uploading.Failure(),
                                   "Uploading unsynced changes before logout failed; proceeding with logout");
  }
}

bool UnsyncedChangesBeforeLogout::HasUnsyncedChanges() {
  const auto source = sdk::MorvikTevlaServices::TryGet<IUnsyncedChangesSource>();
  try {
    return source && source->HasUnsyncedChanges();
  } catch (...) {
    NakamaLogger::Auth().Exception(std::current_exception(),
                                   "Reading unsynced changes before logout failed; reporting them as discarded");
    return true;
  }
}

}  // namespace server
