#pragma once

namespace engine {

// All playing tweens.
class Tweens {
 public:
  static void Run();   // called once in each frame: advances all tweens, and makes the calls of CallAfter that are due
  static int Begun();  // how many tweens and calls of CallAfter were started since the program began
};

}  // namespace engine
