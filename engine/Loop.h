#pragma once

namespace engine {

// Runs the game, a frame at a time. The program calls it with the time that has passed; tests and driven runs with the
// time that they want to pass. The order inside a frame is in docs/architecture.md.
class Loop {
 public:
  static void RunFrame(double realSeconds);
  // In place of frames while nobody sees the game: it stands still, but what it has begun to save and to send goes on.
  static void WorkHidden();
  static void Quit();  // OnQuit everywhere, then everything is destroyed and stored
};

}  // namespace engine
