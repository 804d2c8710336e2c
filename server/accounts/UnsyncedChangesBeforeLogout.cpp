/*
 * Keeps a process-wide list of weak references to sources, and turns it into strong ones for each
 * question. An upload starts one task for each source under a common time limit and waits for all
 * of them, while the question about changes goes through the same sources synchronously. Failures
 * of a source are logged here and do not reach the caller.
 */
#include "server/accounts/UnsyncedChangesBeforeLogout.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Source = std::shared_ptr<IUnsyncedChangesSource>;

static std::mutex mutex;
static std::vector<std::weak_ptr<IUnsyncedChangesSource>> added;

void UnsyncedChangesBeforeLogout::Add(std::weak_ptr<IUnsyncedChangesSource> source) {
  const std::lock_guard lock(mutex);
  // Sources() only skips dead entries, so this is where they are removed and the list is kept from
  // growing.
  std::erase_if(added, [](const auto& earlier) { return earlier.expired(); });
  added.push_back(std::move(source));
}

// The strong references keep the sources alive while they are asked. The lock ends with this
// function, so a source that calls Add while it is asked does not deadlock. There is no check for
// duplicates: a source that was added twice is asked twice.
static std::vector<Source> Sources() {
  std::vector<Source> sources;
  if (const auto storage = sdk::MorvikTevlaServices::TryGet<IUnsyncedChangesSource>()) sources.push_back(storage);
  const std::lock_guard lock(mutex);
  for (const auto& one : added) {
    if (const Source source = one.lock()) sources.push_back(source);
  }
  return sources;
}

// A null task means that there is nothing to wait for. Because this is a coroutine, an exception
// thrown by the call itself also becomes a failure of the task.
static base::FreeTask<> AskToUpload(Source source, base::CancellationToken token) {
  if (const base::SharedTask<> uploading = source->UploadBeforeLogoutAsync(token)) co_await uploading;
}

static base::FreeTask<> UploadOrLogAsync(Source source, base::CancellationToken token) {
  const auto uploading = co_await base::Settled(base::UnlessCancelled(AskToUpload(source, token), token));
  if (uploading.WasCancelled()) {
    NakamaLogger::Auth().Info(
        "Uploading unsynced changes before logout was cancelled or timed out; proceeding with logout");
  } else if (uploading.HasFailed()) {
    NakamaLogger::Auth().Exception(uploading.Failure(),
                                   "Uploading unsynced changes before logout failed; proceeding with logout");
  }
}

base::FreeTask<> UnsyncedChangesBeforeLogout::UploadAsync(std::int64_t milliseconds, base::CancellationToken token) {
  // Linked to the caller's token, so whichever comes first, a cancellation or the time limit,
  // stops the uploads. With 3000 milliseconds and two sources that need 1000 and 10000, the first
  // one finishes and the second is given up at 3000.
  const base::CancellationSource limit({token});
  limit.CancelAfter(milliseconds);
  std::vector<base::AnySharedTask> uploads;
  for (const Source& source : Sources()) uploads.push_back(UploadOrLogAsync(source, limit.Token()));
  co_await base::AllOf(std::move(uploads));
}

static bool HasChanges(const Source& source) {
  try {
    return source->HasUnsyncedChanges();
  } catch (...) {
    NakamaLogger::Auth().Exception(std::current_exception(),
                                   "Reading unsynced changes before logout failed; reporting them as discarded");
    return true;
  }
}

// Stops at the first source that answers true; the sources after it are not asked.
bool UnsyncedChangesBeforeLogout::HasUnsyncedChanges() { return std::ranges::any_of(Sources(), HasChanges); }

}  // namespace server
