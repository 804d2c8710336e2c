#include "engine/platform/Stopwatch.h"

#include <chrono>

namespace engine {
namespace {
using Clock = std::chrono::steady_clock;
Stopwatch::Seconds running, latest;
Stopwatch::Phase present = Stopwatch::Phase::Rest;
Clock::time_point since;
}  // namespace

void Stopwatch::BeginFrame() {
  running = {};
  present = Phase::Rest;
  since = Clock::now();
}

void Stopwatch::Enter(Phase phase) {
  const Clock::time_point now = Clock::now();
  running[static_cast<std::size_t>(present)] += std::chrono::duration<double>(now - since).count();
  present = phase;
  since = now;
}

void Stopwatch::EndFrame() {
  Enter(Phase::Rest);
  latest = running;
}

const Stopwatch::Seconds& Stopwatch::LatestFrame() { return latest; }

}  // namespace engine
