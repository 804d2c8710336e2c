#pragma once

namespace engine {

// Everything that plays at the moment. Only the frame loop calls this.
class Tweens {
 public:
  static void Run();   // moves all tweens and late calls on by this frame's time
  static int Begun();  // so many since the start
};

}  // namespace engine
