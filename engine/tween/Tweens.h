#pragma once

namespace engine {

// All playing tweens. Only the frame loop calls this.
class Tweens {
 public:
  static void Run();   // advances all tweens and late calls by this frame's time
  static int Begun();  // number of tweens played since the start
};

}  // namespace engine
