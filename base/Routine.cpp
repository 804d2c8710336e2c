#include "base/Routine.h"

#include <memory>
#include <vector>

#include "base/Log.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size)
#define ASAN_UNPOISON_MEMORY_REGION(address, size)
#endif

namespace base {

namespace detail {
namespace {
constexpr std::size_t step = 64;  // frames of up to 4096 bytes are pooled, by their size in steps
std::vector<void*>* FreeFrames(std::size_t size) {
  static auto* const free = new std::vector<void*>[65];
  return size <= 64 * step ? free + (size + step - 1) / step : nullptr;
}
int allocated = 0;
}  // namespace

void* TakeFrame(std::size_t size) {
  std::vector<void*>* free = FreeFrames(size);
  if (free && !free->empty()) {
    void* frame = free->back();
    free->pop_back();
    ASAN_UNPOISON_MEMORY_REGION(frame, size);
    return frame;
  }
  ++allocated;
  return ::operator new(free ? (size + step - 1) / step * step : size);
}

void GiveFrame(void* frame, std::size_t size) {
  std::vector<void*>* free = FreeFrames(size);
  if (!free) return ::operator delete(frame);
  free->push_back(frame);
  ASAN_POISON_MEMORY_REGION(frame, size);
}

int FramesAllocated() { return allocated; }
}  // namespace detail

bool Routine::Step() {
  if (frame_.done()) return false;
  frame_.promise().innermost.resume();
  if (frame_.promise().failure) std::rethrow_exception(std::exchange(frame_.promise().failure, nullptr));
  return !frame_.done();
}

class RunningRoutine : public Referable, public detail::Pooled {
 public:
  RunningRoutine(Routine work, Referable* whose) : routine(std::move(work)), owner(whose), owned(whose != nullptr) {}
  void End() {
    stopped = true;
    Expire();
  }

  Routine routine;
  Ref<Referable> owner;
  bool owned;
  bool running = false;  // inside Step: the frame must not be released now
  bool stopped = false;
  std::uint64_t frame = 0;  // the frame in which the wait began
  double gameTime = 0;      // the wait ends at these times
  double realTime = 0;
};

namespace {
struct State {
  std::vector<std::unique_ptr<RunningRoutine>> all;  // in the order of their start; null after a routine's end
  std::uint64_t frame = 0;
  double gameTime = 0;
  double realTime = 0;
  int depth = 0;  // number of nested loops over `all`
};
State& Now() {
  static State& state = *new State;
  return state;
}
}  // namespace

class RoutineLoop {
 public:
  static void Resume(RunningRoutine& routine, const Wait& wait) {
    State& now = Now();
    routine.running = true;
    bool more = false;
    try {
      more = routine.routine.Step();
    } catch (...) {
      LogException(routine.owner ? routine.owner->LogName() : "routine");
    }
    routine.running = false;
    if (!more) return routine.End();
    routine.frame = now.frame;
    routine.gameTime = wait.gameTime > 0 ? now.gameTime + wait.gameTime : 0;
    routine.realTime = wait.realTime > 0 ? now.realTime + wait.realTime : 0;
  }

  static bool IsDue(const RunningRoutine& routine, const Wait& wait, Wait::Moment moment) {
    const State& now = Now();
    if (wait.moment != moment) return false;
    if (moment != Wait::Moment::Frame) return true;
    constexpr double atOnce = 1e-6;  // many times are given as floats, which may be slightly too large
    if (routine.frame == now.frame) return false;
    if (routine.gameTime > now.gameTime + atOnce || routine.realTime > now.realTime + atOnce) return false;
    return !wait.condition || wait.condition();
  }

  // Releasing a routine runs destructors, which may start and stop other routines. So the routine leaves the list
  // first.
  static void Sweep() {
    State& now = Now();
    ++now.depth;
    for (std::size_t i = 0; i < now.all.size(); ++i) {
      if (now.all[i] && now.all[i]->stopped && !now.all[i]->running) const auto ended = std::move(now.all[i]);
    }
    if (--now.depth == 0) std::erase(now.all, nullptr);
  }
};

RoutineHandle Routines::Start(Routine routine, Referable* owner) {
  if (owner && !Ref<Referable>(owner)) return {};  // already destroyed
  State& now = Now();
  auto& running = *now.all.emplace_back(std::make_unique<RunningRoutine>(std::move(routine), owner));
  RoutineHandle handle;
  handle.running_ = running;
  ++now.depth;
  RoutineLoop::Resume(running, running.routine.frame_.promise().wait);
  --now.depth;
  RoutineLoop::Sweep();
  return handle;
}

void Routines::StopAll(const Referable& owner) {
  for (const auto& routine : Now().all) {
    if (routine && routine->owned && routine->owner.Get() == &owner) routine->End();
  }
  RoutineLoop::Sweep();
}

void Routines::BeginFrame(double gameTime, double realTime) {
  State& now = Now();
  ++now.frame;
  now.gameTime = gameTime;
  now.realTime = realTime;
}

void Routines::Run(Wait::Moment moment) {
  State& now = Now();
  ++now.depth;
  const std::size_t count = now.all.size();  // routines that start during the loop have already run in this frame
  for (std::size_t i = 0; i < count; ++i) {
    if (!now.all[i]) continue;
    RunningRoutine& routine = *now.all[i];
    if (routine.owned && !routine.owner) routine.End();
    if (routine.stopped || routine.running) continue;
    const Wait& wait = routine.routine.frame_.promise().wait;
    try {
      if (!RoutineLoop::IsDue(routine, wait, moment)) continue;
    } catch (...) {
      LogException(routine.owner ? routine.owner->LogName() : "routine");
      routine.End();
      continue;
    }
    RoutineLoop::Resume(routine, wait);
    if (routine.stopped) const auto ended = std::move(now.all[i]);
  }
  --now.depth;
  RoutineLoop::Sweep();
}

void RoutineHandle::Stop() {
  if (!running_) return;
  running_->End();
  RoutineLoop::Sweep();
}

Wait RoutineHandle::Ended() const {
  return Until([handle = *this] { return !handle.IsRunning(); });
}

}  // namespace base
