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

// Drawing without a graphics card takes longer than all the rest, and the frame after it starts with cold caches.
static constexpr int framesForEachDrawn = 6;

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

static void PrintRow(const std::string& name, std::vector<double> values, double factor, const char* format) {
  if (values.empty()) return;
  std::ranges::sort(values);
  std::string row = base::Format("| {} |", name);
  for (const std::size_t at : {values.size() / 2, values.size() * 95 / 100, values.size() - 1}) {
    row += " " + base::Format(format, values[at] * factor) + " |";
  }
  std::puts(row.c_str());
}

static void PrintCount(const std::string& name, const std::vector<double>& values) {
  PrintRow(name, values, 1, "{:.0f}");
  const double most = values.empty() ? 0 : *std::ranges::max_element(values);
  States::Add("bench." + name.substr(name.rfind(' ') + 1), [most] { return most; });
}

void Bench(const std::string& title, int frames, const std::function<void()>& runFrame) {
  Scenes::CountWork(false);  // scenes are built as in a real game
  const double workBefore = TimeFixedWork();
  std::vector<Stopwatch::Seconds> times;
  std::vector<double> openGl, drawCalls, triangles, allocations;
  for (int frame = 0; frame < frames; ++frame) {
    const bool draws = frame % framesForEachDrawn == 0;
    Graphics::SetDrawing(draws);
    runFrame();
    times.push_back(Stopwatch::LatestFrame());
    allocations.push_back(static_cast<double>(Stopwatch::LatestAllocations()));
    if (!draws) continue;
    openGl.push_back(times.back()[static_cast<std::size_t>(Phase::OpenGl)]);
    drawCalls.push_back(Graphics::FrameCounts().drawCalls);
    triangles.push_back(Graphics::FrameCounts().triangles);
  }
  Graphics::SetDrawing(false);
  Scenes::CountWork(true);

  const auto print = [&](const char* name, std::initializer_list<Phase> phases) {
    std::vector<double> sums;
    for (const Stopwatch::Seconds& time : times) {
      double sum = 0;
      for (const Phase phase : phases) sum += time[static_cast<std::size_t>(phase)];
      sums.push_back(sum);
    }
    PrintRow(name, sums, 1000, "{:.3f}");
  };
  std::puts(base::Format("\n| {} | median | 95th percentile | worst |\n|---|---|---|---|", title).c_str());
  print("frame without OpenGL, ms",
        {Phase::Physics, Phase::Callbacks, Phase::Routines, Phase::Interface, Phase::DrawList, Phase::Rest});
  print("physics", {Phase::Physics});
  print("callbacks", {Phase::Callbacks});
  print("routines and tweens", {Phase::Routines});
  print("interface", {Phase::Interface});
  print("draw list", {Phase::DrawList});
  print("rest", {Phase::Rest});
  PrintRow("OpenGL, ms", openGl, 1000, "{:.1f}");
  PrintCount("drawcalls", drawCalls);
  PrintCount("triangles", triangles);
  PrintCount("heap allocations", allocations);
  const std::string work =
      base::Format("| fixed work, ms | {:.2f} before | {:.2f} after | |", workBefore * 1000, TimeFixedWork() * 1000);
  std::puts(work.c_str());
}

}  // namespace app
