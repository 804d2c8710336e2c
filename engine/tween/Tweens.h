#pragma once
#include <span>

#include "base/Ref.h"

namespace engine {
class GameObject;

// All playing tweens.
class Tweens {
 public:
  static void Run();  // called once in each frame: advances all tweens, and makes the calls of CallAfter that are due
  // Like StopTweens, for these objects and all below them. Costs much less than a call for each of them.
  static void StopBelow(std::span<const base::Ref<GameObject>> tops);
  static int Begun();  // how many tweens and calls of CallAfter were started since the program began
};

}  // namespace engine
