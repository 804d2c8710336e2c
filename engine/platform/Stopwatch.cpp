#include "engine/platform/Stopwatch.h"

#include <time.h>

namespace engine {
namespace {
Stopwatch::Seconds running, latest;
Stopwatch::Phase present = Stopwatch::Phase::Rest;
double since = 0;
long long runningAllocations = 0, latestAllocations = 0, allocationsSince = 0;

// Processor time, not affected by other programs.
double Worked(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
}  // namespace

void Stopwatch::BeginFrame() {
  running = {};
  runningAllocations = 0;
  present = Phase::Rest;
  allocationsSince = allocations;
  since = Worked(CLOCK_THREAD_CPUTIME_ID);
}

void Stopwatch::Enter(Phase phase) {
  const double now = Worked(CLOCK_THREAD_CPUTIME_ID);
  running[static_cast<std::size_t>(present)] += now - since;
  if (present != Phase::OpenGl) runningAllocations += allocations - allocationsSince;
  allocationsSince = allocations;
  present = phase;
  since = now;
}

void Stopwatch::EndFrame() {
  Enter(Phase::Rest);
  latest = running;
  latestAllocations = runningAllocations;
}

const Stopwatch::Seconds& Stopwatch::LatestFrame() { return latest; }
double Stopwatch::AllCores() { return Worked(CLOCK_PROCESS_CPUTIME_ID); }
long long Stopwatch::LatestAllocations() { return latestAllocations; }

}  // namespace engine
