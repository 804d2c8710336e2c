/*
 * Collects work from other threads and runs it in the lifecycle's update event until the frame
 * budget is spent. Enqueue puts work without a delay into ready_ and the rest into delayed_;
 * Update moves what is due to ready_ and runs it from the front. The mutex guards both queues but
 * is released while work runs, so that work can post more. Dispose refuses new work and empties
 * the queues.
 */
#include "sdk/core/MainThreadRunner.h"

#include "base/Time.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

ENUM_NAMES(MainThreadRunnerError, None, Faulted, Cancelled, Disposed)

MainThreadRunner::MainThreadRunner(const std::shared_ptr<OstraLifecycleService>& lifecycleService,
                                   Milliseconds frameBudget)
    : budget_(frameBudget) {
  if (!lifecycleService) throw base::ArgumentNullError("lifecycleService");
  if (frameBudget < Milliseconds(0)) {
    throw base::ArgumentRangeError("Frame budget must not be negative.", "frameBudget",
                                   std::to_string(frameBudget.count()));
  }
  lifecycleService->OnUpdate.Add(this, &MainThreadRunner::Update);
}

void MainThreadRunner::LogFailure(const std::exception_ptr& error) { CoreLog().Exception(error); }

bool MainThreadRunner::Enqueue(Entry entry, Milliseconds delay) {
  const std::lock_guard lock(mutex_);
  if (disposed_) return false;
  if (delay > Milliseconds(0)) {
    entry.due = base::Uptime() + std::chrono::duration<double>(delay).count();
    delayed_.push_back(std::move(entry));
  } else {
    ready_.push_back(std::move(entry));
  }
  ++pending_;
  return true;
}

MainThreadRunner::Answer MainThreadRunner::Post(std::function<void()> action, Milliseconds delay) {
  if (!action) throw base::ArgumentNullError("action");
  const auto run = [action = std::move(action)] { Invoke(action); };
  return Enqueue({{}, run, nullptr}, delay) ? Answer(Done()) : Answer(MainThreadRunnerError::Disposed);
}

MainThreadRunner::Answer MainThreadRunner::PostOrRun(std::function<void()> action) {
  if (!action) throw base::ArgumentNullError("action");
  // On the main thread the action overtakes queued work, and it runs even after Dispose.
  return base::MainThread::IsCurrent() ? Invoke(action) : Post(std::move(action));
}

void MainThreadRunner::Update() {
  // Counts the entries of both queues, so an idle frame needs no lock.
  if (pending_ == 0) return;
  using Clock = std::chrono::steady_clock;  // Uptime may stand still, so that work could post more without end
  const Clock::time_point start = Clock::now();
  const double now = base::Uptime();
  const base::Ref<MainThreadRunner> self = this;  // the work may end the SDK
  std::vector<Entry> cancelled;                   // destroyed outside the lock
  {
    const std::lock_guard lock(mutex_);
    for (auto entry = delayed_.begin(); entry != delayed_.end();) {
      // Frees cancelled work before it is due. Entries in ready_ are not checked here: the
      // function that EvaluateAsync queues skips the work itself if its task has ended.
      if (entry->token.IsCancelled()) {
        cancelled.push_back(std::move(*entry));
        --pending_;
      } else if (entry->due <= now) {
        // pending_ stays the same, since the entry only changes queues.
        ready_.push_back(std::move(*entry));
      } else {
        ++entry;
        continue;
      }
      entry = delayed_.erase(entry);
    }
  }
  // The budget is checked after each entry, so even a budget of zero runs one ready entry per
  // frame. `self` is tested before budget_ is read, because the work may have destroyed the
  // runner.
  do {
    Entry next;
    {
      const std::lock_guard lock(mutex_);
      if (ready_.empty()) return;
      next = std::move(ready_.front());
      ready_.pop_front();
      --pending_;
    }
    next.run();
  } while (self && Clock::now() - start < budget_);
}

void MainThreadRunner::Dispose() {
  std::vector<Entry> dropped;
  {
    const std::lock_guard lock(mutex_);
    disposed_ = true;
    // Moved out so that the callbacks below run without the lock and may call the runner again. A
    // second Dispose, such as the destructor's, finds nothing left to drop.
    std::ranges::move(ready_, std::back_inserter(dropped));
    std::ranges::move(delayed_, std::back_inserter(dropped));
    ready_.clear();
    delayed_.clear();
    pending_ = 0;
  }
  Expire();  // ends the subscription
  for (const Entry& entry : dropped) {
    // Work from Post has no such callback and is discarded silently.
    if (entry.drop) entry.drop();
  }
}

}  // namespace sdk
