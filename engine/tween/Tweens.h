#pragma once

namespace engine {
class GameObject;

// All playing tweens.
class Tweens {
 public:
  static void Run();  // called once in each frame: advances all tweens, and makes the calls of CallAfter that are due
  // Like StopTweens, also for all objects below this one. Costs much less than a call for each of them.
  static void StopBelow(const GameObject& top);
  static int Begun();  // how many tweens and calls of CallAfter were started since the program began
};

}  // namespace engine
