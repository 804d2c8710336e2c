#include "app/Bench.h"

#include <chrono>
#include <cstdio>
#include <string>
#include <vector>

#include "base/Text.h"
#include "engine/platform/States.h"
#include "engine/platform/Stopwatch.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"

namespace app {
using namespace engine;
using Phase = Stopwatch::Phase;

// Drawing without a graphics card takes longer than everything else, and empties the caches for the next frame.
static constexpr int framesForEachPicture = 6;

static double TimeFixedWork() {
  const auto start = std::chrono::steady_clock::now();
  std::vector<double> numbers(4096);
  double sum = 0;
  for (int round = 0; round < 500; ++round) {
    for (std::size_t i = 0; i < numbers.size(); ++i) {
      numbers[i] = std::sqrt(numbers[(i * 97) % numbers.size()] + static_cast<double>(i + 1));
      sum += numbers[i];
    }
  }
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
  return sum > 0 ? taken.count() : 0;
}

static double Sum(const Stopwatch::Seconds& frame) {
  double sum = 0;
  for (const double seconds : frame) sum += seconds;
  return sum - frame[static_cast<std::size_t>(Phase::OpenGl)];
}

// The part that took most of the frame.
static std::string LargestPart(Stopwatch::Seconds frame) {
  static constexpr const char* names[] = {"physics", "callbacks", "routines and tweens", "interface", "draw list",
                                          "",        "the rest"};
  frame[static_cast<std::size_t>(Phase::OpenGl)] = 0;
  return names[std::ranges::max_element(frame) - frame.begin()];
}

static void State(const char* name, int value) {
  States::Add(std::string("bench.") + name, [value] { return value; });
}

void Bench(const std::string& title, const std::function<bool()>& runFrame) {
  Scenes::CountWork(false);  // builds scenes as in a real game
  const double workBefore = TimeFixedWork();
  std::vector<Stopwatch::Seconds> times;
  std::vector<double> pictures;
  int drawCalls = 0, triangles = 0, takers = 0, frames = 0;
  for (bool goesOn = true; goesOn; ++frames) {
    goesOn = runFrame();
    times.push_back(Stopwatch::LatestFrame());
    if (Stopwatch::LatestAllocations() > 0) ++takers;
    if (frames % framesForEachPicture == 0) pictures.push_back(Graphics::TimePicture());
    drawCalls = std::max(drawCalls, Graphics::FrameCounts().drawCalls);
    triangles = std::max(triangles, Graphics::FrameCounts().triangles);
  }
  Scenes::CountWork(true);

  std::ranges::sort(times, {}, Sum);
  std::ranges::sort(pictures);
  const int share = takers * 100 / frames;
  std::puts(base::Format("| {} | {:.2f} | {:.2f} | {} | {} | {} | {:.0f} | {} % | {:.1f} to {:.1f} |", title,
                         Sum(times[times.size() / 2]) * 1000, Sum(times.back()) * 1000, LargestPart(times.back()),
                         drawCalls, triangles, pictures[pictures.size() / 2] * 1000, share, workBefore * 1000,
                         TimeFixedWork() * 1000)
                .c_str());
  State("drawcalls", drawCalls);
  State("triangles", triangles);
  State("allocating", share);
}

}  // namespace app
