#include "base/detail/Workers.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

#include "base/FlowLocal.h"
#include "base/Log.h"
#include "base/detail/LongestWait.h"

namespace base::detail {
namespace {
using Clock = std::chrono::steady_clock;

// Some threads run the actions that are due. One more thread watches the time: it hands over actions when they are due,
// and adds a thread if all are blocked.
class Workers {
 public:
  std::uint64_t Add(std::function<void()> action, double seconds) {
    const std::lock_guard lock(mutex_);
    if (seconds <= 0) {
      MakeReady(std::move(action));
      if (ready_.size() > idle_) timer_.notify_one();
      return 0;
    }
    const auto delay = std::chrono::duration_cast<Clock::duration>(LongestWait(seconds));
    const Key key{Now() + delay, ++lastNumber_};
    delayed_.emplace(key, std::move(action));
    times_[key.second] = key.first;
    if (delayed_.begin()->first == key) timer_.notify_one();
    return key.second;
  }

  void Drop(std::uint64_t number) {
    std::function<void()> dropped;  // destroyed after the lock
    const std::lock_guard lock(mutex_);
    const auto time = times_.find(number);
    if (time == times_.end()) return;
    dropped = std::move(delayed_.extract({time->second, number}).mapped());
    times_.erase(time);
  }

  void Step(double seconds) {
    {
      const std::lock_guard lock(mutex_);
      now_ = Now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
      stepped_ = true;
      MakeDueReady();
      if (ready_.empty()) return;
    }
    std::thread([this] {  // a thread of its own, so that tasks never run on the main thread
      std::unique_lock lock(mutex_);
      while (!ready_.empty()) RunFirst(lock);
    })
        .join();
  }

  void Release() {
    const std::lock_guard lock(mutex_);
    if (!stepped_) return;
    ahead_ = now_ - Clock::now();
    stepped_ = false;
    changed_.notify_all();
    timer_.notify_one();
  }

  double ToNext() {
    const std::lock_guard lock(mutex_);
    if (delayed_.empty()) return -1;
    return std::max(0.0, std::chrono::duration<double>(delayed_.begin()->first.first - Now()).count());
  }

  double Seconds() {
    const std::lock_guard lock(mutex_);
    return std::chrono::duration<double>(Now().time_since_epoch()).count();
  }

  void Start(const std::shared_ptr<Workers>& self) {
    const std::lock_guard lock(mutex_);
    for (int i = 0; i < fewest; ++i) StartThread(self, &Workers::Work);
    StartThread(self, &Workers::KeepTime);
  }

  // Waits a short time for running actions. Actions that still block end with the program.
  void Stop() {
    std::unique_lock lock(mutex_);
    stopped_ = true;
    changed_.notify_all();
    timer_.notify_all();
    ended_.wait_for(lock, std::chrono::seconds(1), [this] { return threads_ == 0; });
  }

 private:
  using Key = std::pair<Clock::time_point, std::uint64_t>;
  struct Ready {
    Clock::time_point since;
    std::function<void()> action;
  };
  static constexpr int fewest = 4, most = 64;
  static constexpr std::chrono::milliseconds patience{20};

  void StartThread(const std::shared_ptr<Workers>& self, void (Workers::*work)(const std::shared_ptr<Workers>&)) {
    ++threads_;
    std::thread([self, work] {
      (self.get()->*work)(self);
      const std::lock_guard lock(self->mutex_);
      --self->threads_;
      self->ended_.notify_all();
    }).detach();
  }

  void MakeReady(std::function<void()> action) {
    ready_.push_back({Clock::now(), std::move(action)});
    changed_.notify_one();
  }

  Clock::time_point Now() const { return stepped_ ? now_ : Clock::now() + ahead_; }

  void MakeDueReady() {
    while (!delayed_.empty() && delayed_.begin()->first.first <= Now()) {
      times_.erase(delayed_.begin()->first.second);
      MakeReady(std::move(delayed_.extract(delayed_.begin()).mapped()));
    }
  }

  void Work(const std::shared_ptr<Workers>&) {
    std::unique_lock lock(mutex_);
    while (true) {
      ++idle_;
      changed_.wait(lock, [this] { return stopped_ || (!stepped_ && !ready_.empty()); });
      --idle_;
      if (stopped_) return;
      RunFirst(lock);
    }
  }

  void RunFirst(std::unique_lock<std::mutex>& lock) {
    std::function<void()> action = std::move(ready_.front().action);
    ready_.pop_front();
    lock.unlock();
    try {
      action();
    } catch (...) {
      LogException("an action on a background thread threw");
    }
    action = nullptr;
    lock.lock();
  }

  void KeepTime(const std::shared_ptr<Workers>& self) {
    std::unique_lock lock(mutex_);
    while (!stopped_) {
      if (stepped_) {
        timer_.wait(lock);
        continue;
      }
      MakeDueReady();
      const Clock::time_point now = Clock::now();
      const bool waiting = ready_.size() > idle_;
      if (waiting && ready_.front().since + patience <= now && threads_ < most) StartThread(self, &Workers::Work);
      if (delayed_.empty() && !waiting) {
        timer_.wait(lock);
      } else {
        const Clock::time_point soon = now + patience;
        const Clock::time_point next = delayed_.empty() ? soon : delayed_.begin()->first.first - ahead_;
        timer_.wait_until(lock, waiting ? std::min(next, soon) : next);
      }
    }
  }

  std::mutex mutex_;
  std::condition_variable changed_, timer_, ended_;
  std::deque<Ready> ready_;
  std::map<Key, std::function<void()>> delayed_;
  std::map<std::uint64_t, Clock::time_point> times_;  // when each delayed action is due, by its number
  std::uint64_t lastNumber_ = 0;
  Clock::time_point now_;  // when stepped
  bool stepped_ = false;
  Clock::duration ahead_{};  // how far StepTasks has moved the clock ahead of real time
  std::size_t idle_ = 0;
  int threads_ = 0;
  bool stopped_ = false;
};

// Never destroyed: static objects may use the workers while the program ends.
Workers& All() {
  static const std::shared_ptr<Workers>& workers = *new std::shared_ptr<Workers>(std::make_shared<Workers>());
  static const struct Run {
    Run() { workers->Start(workers); }
    ~Run() { workers->Stop(); }
  } run;
  return *workers;
}
}  // namespace

Flow& CurrentFlow() {
  static thread_local Flow flow;
  return flow;
}

std::uint64_t RunOnWorker(std::function<void()> action, double seconds) {
  return All().Add(
      [flow = CurrentFlow(), action = std::move(action)] {
        const FlowScope scope(flow);
        action();
      },
      seconds);
}

void StartWorkers() { All(); }
void DropWork(std::uint64_t number) { All().Drop(number); }
void StepWork(double seconds) { All().Step(seconds); }
void ReleaseWork() { All().Release(); }
double SecondsToNextWork() { return All().ToNext(); }
double WorkClock() { return All().Seconds(); }

}  // namespace base::detail
