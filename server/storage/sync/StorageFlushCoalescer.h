#pragma once
#include <mutex>
#include <optional>

#include "base/Errors.h"
#include "base/SharedTask.h"
#include "server/storage/FlushResult.h"

namespace server {

// Combines requests to write all dirty objects. Requests during a flush cause one more pass, regardless of their
// number. Each caller gets the result of a pass that began after its request. Thread-safe.
class StorageFlushCoalescer : public std::enable_shared_from_this<StorageFlushCoalescer> {
 public:
  using Flush = std::function<base::SharedTask<FlushResult>()>;
  explicit StorageFlushCoalescer(Flush flushDirty) : flushDirty_(base::Given(std::move(flushDirty), "flushDirty")) {}

  // The tasks never fail: errors are in the FlushResult.
  base::SharedTask<FlushResult> FlushDirtyNow();
  base::FreeTask<FlushResult> FlushAloneAsync();  // starts a flush that no other request joins

 private:
  using Completion = base::SharedCompletion<FlushResult>;
  base::FreeTask<> RunAsync();  // runs until no request is waiting
  base::FreeTask<> RunChainAsync();

  const Flush flushDirty_;
  std::mutex mutex_;
  std::optional<Completion> current_, next_;
  // The requests that share `current_` get up to two passes. isJoined_: a request has joined during the first pass, so
  // that a second pass must follow. isTrailing_: the second pass is running, and new requests wait for `next_`.
  bool isJoined_ = false;
  bool isTrailing_ = false;
};

}  // namespace server
