#pragma once
#include <functional>

#include "game/Game.h"
#include "game/kits/Promise.h"

namespace engine {
class Playback;
class SceneLoad;
}  // namespace engine

namespace game {

// Promises that are resolved by time, frames and conditions. With a context they need it to stay awake: when it does
// not, they are never resolved.
class PromiseTools {
 public:
  static Promise Duration(float seconds, bool scaledTime);  // of game time, or of real time
  static Promise WaitUntil(Component& context, std::function<bool()> condition);
  static Promise WaitFrame(Component& context) { return WaitFrames(context, 1); }
  static Promise WaitFrames(Component& context, int frames);
  static Promise WaitPhysicsStep(Component& context);  // at once inside a step
  static Promise Coroutine(Component& context, Routine routine);

  static Promise GetPromise(const Playback& tween);  // also when it was stopped
  static Promise GetPromise(const SceneLoad& load);
};

}  // namespace game
