/*
 * Collects frame rate and memory figures for one scene and turns them into event properties.
 * Engine events drive it: AddFrame adds counted frames to running sums, and calls AddMemory about
 * every ten seconds of counted time. ToProperties derives the averages and the variance from the
 * sums, so no frames are stored.
 */
#include "sdk/analytics/ScenePerformance.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <fstream>

#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"

namespace sdk {
namespace {
double MegabytesInUse() {  // memory used by the game
  std::ifstream file("/proc/self/statm");
  double all = 0, resident = 0;
  file >> all >> resident;
  // The file counts pages: 51200 resident pages of 4096 bytes are 200 MB. An unreadable file gives
  // 0.
  return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1024 * 1024);
}

double DeviceMegabytes(const std::string& what) {  // "MemTotal:", "MemAvailable:"
  std::ifstream file("/proc/meminfo");
  for (std::string line; std::getline(file, line);) {
    if (line.starts_with(what)) return std::atof(line.c_str() + what.size()) / 1024;
  }
  return 0;
}
}  // namespace

ScenePerformance::ScenePerformance(std::string scene) : scene_(std::move(scene)) {
  engine::AppEvents::Frame.Add(this, &ScenePerformance::AddFrame);
  engine::AppEvents::Pause.Add(this, [this](bool) { wasAway_ = true; });
  engine::AppEvents::LowMemory.Add(this, [this] { ++memoryWarnings_; });
  // Makes looks_ at least 1, so ToProperties can divide by it, and AddFrame measures next at 10 s,
  // then 20 s.
  AddMemory();
}

void ScenePerformance::AddFrame() {
  const double seconds = engine::Clock::RealFrameTime();
  // A frame of no length returns before the exchange, so wasAway_ stays set for the next frame.
  if (seconds <= 0 || std::exchange(wasAway_, false) || engine::Clock::HasRested()) return;
  const double fps = 1 / seconds;
  ++frames_;
  time_ += seconds;
  sum_ += fps;
  squares_ += fps * fps;
  lowest_ = std::min(lowest_, fps);
  highest_ = std::max(highest_, fps);
  bad_ += fps < 30;
  terrible_ += fps < 15;
  if (time_ >= 10 * looks_) AddMemory();
}

void ScenePerformance::AddMemory() {
  const double used = MegabytesInUse();
  ++looks_;
  memory_ += used;
  leastMemory_ = std::min(leastMemory_, used);
  mostMemory_ = std::max(mostMemory_, used);
}

Properties ScenePerformance::ToProperties() const {
  // Averages the rates, not frames over time: frames of 0.01 s and 0.1 s give (100 + 10) / 2 = 55,
  // and a variance of 10100 / 2 - 55 * 55 = 2025. Rounding can push a tiny variance below 0, hence
  // its max.
  const double average = sum_ / frames_;
  const double memory = memory_ / looks_;
  // At least 1, so a missing MemTotal causes no division by 0.
  const double all = std::max(DeviceMegabytes("MemTotal:"), 1.0), used = all - DeviceMegabytes("MemAvailable:");
  return {{"measurement_type", "scene"},
          {"measurement_context", scene_},
          {"measurement_duration", static_cast<int>(time_ * 1000)},
          {"average_fps", average},
          {"min_fps", lowest_},
          {"max_fps", highest_},
          {"variance_fps", std::max(squares_ / frames_ - average * average, 0.0)},
          {"bad_frames", bad_},
          {"terrible_frames", terrible_},
          {"average_memory_usage_mbyte", std::lround(memory)},
          {"min_memory_usage_mbyte", std::lround(leastMemory_)},
          {"max_memory_usage_mbyte", std::lround(mostMemory_)},
          {"average_memory_usage_percentage", 100 * memory / all},
          {"sys_mem_usage_mbyte", std::lround(used)},
          {"sys_mem_usage_percentage", 100 * used / all},
          {"low_memory_warnings", memoryWarnings_}};
}

}  // namespace sdk
