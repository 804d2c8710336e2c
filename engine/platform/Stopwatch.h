#pragma once
#include <array>

namespace engine {

// What the main thread works in a frame, for speed checks. Costs a look at the clock for each phase.
class Stopwatch {
 public:
  enum class Phase { Physics, Callbacks, Routines, Interface, DrawList, OpenGl, Rest };
  using Seconds = std::array<double, 7>;  // by phase

  // For the frame loop, and for the renderer before its first OpenGL call.
  static void BeginFrame();
  static void Enter(Phase phase);  // ends the phase before; each may come several times in a frame
  static void EndFrame();

  static const Seconds& LatestFrame();
  static double AllCores();              // seconds that they have worked for the game since its start
  static long long LatestAllocations();  // without what OpenGL took

  // Of the main thread since the start; the program's operator new counts.
  inline static thread_local long long allocations = 0;
};

}  // namespace engine
