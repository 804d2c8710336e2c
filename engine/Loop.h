#pragma once

namespace engine {

// Runs the game, a frame at a time. The program calls it with the time that has passed; tests and driven runs with the
// time that they want to pass. The order inside a frame is in docs/architecture.md.
class Loop {
 public:
  static void RunFrame(double realSeconds);
  // In place of frames, for the first seconds in which nobody sees the game: it stands still, but what it has begun to
  // save and to send comes to its end.
  static void WorkHidden();
  static constexpr double hiddenSeconds = 30;
  static void Quit();  // OnQuit everywhere, then everything is destroyed and stored
};

}  // namespace engine
