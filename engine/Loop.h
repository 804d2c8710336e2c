#pragma once

namespace engine {

// Runs the game frame by frame. The program passes the time since the last frame; tests and driven runs pass the time
// that they want to simulate. More than one second counts as one second. docs/architecture.md has the order inside a
// frame.
class Loop {
 public:
  static void RunFrame(double realSeconds);
  // Call instead of RunFrame during the first seconds in which the game is hidden. The game stands still, but saves and
  // requests that have begun are completed.
  static void WorkHidden();
  static constexpr double hiddenSeconds = 30;
  static void Quit();  // calls OnQuit on all components, closes all scenes, and then stores the preferences
};

}  // namespace engine
