#pragma once
#include <array>

namespace engine {

// Measures the main thread's processor time in a frame, for speed checks. Reads the clock once for each phase.
class Stopwatch {
 public:
  enum class Phase { Physics, Callbacks, Routines, Interface, DrawList, OpenGl, Rest };
  using Seconds = std::array<double, 7>;  // by phase

  // The frame loop calls these. The renderer also calls Enter, before the first OpenGL call of a frame.
  static void BeginFrame();
  static void Enter(Phase phase);  // ends the previous phase; a phase may be entered several times in a frame
  static void EndFrame();

  static const Seconds& LatestFrame();
  static double AllCores();              // processor time of all threads since the start, in seconds
  static long long LatestAllocations();  // without those in OpenGL calls

  // Allocations of the main thread since the start. Always 0 in programs that do not include CountMemory.h.
  inline static thread_local long long allocations = 0;
};

}  // namespace engine
