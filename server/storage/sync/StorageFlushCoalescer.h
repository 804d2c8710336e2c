#pragma once
#include <mutex>
#include <optional>

#include "base/Errors.h"
#include "base/SharedTask.h"
#include "server/storage/FlushResult.h"

namespace server {

// Joins requests to write everything that is dirty. Those that come during a flush cost one more pass, however many
// they are, and everybody hears of a pass that began after his request. From any thread.
class StorageFlushCoalescer : public std::enable_shared_from_this<StorageFlushCoalescer> {
 public:
  using Flush = std::function<base::SharedTask<FlushResult>()>;
  explicit StorageFlushCoalescer(Flush flushDirty) : flushDirty_(base::Given(std::move(flushDirty), "flushDirty")) {}

  // These never fail.
  base::SharedTask<FlushResult> FlushDirtyNow();
  base::SharedTask<FlushResult> FlushAloneAsync();  // joins nobody

 private:
  using Completion = base::SharedCompletion<FlushResult>;
  base::SharedTask<> RunAsync();  // until nobody waits any more
  base::SharedTask<> RunChainAsync();

  const Flush flushDirty_;
  std::mutex mutex_;
  std::optional<Completion> current_, next_;
  bool isJoined_ = false;    // the first pass of the current ones
  bool isTrailing_ = false;  // it is the second
};

}  // namespace server
