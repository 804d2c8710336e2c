#pragma once
#include <functional>

#include "game/Game.h"
#include "game/kits/Promise.h"

namespace engine {
class SceneLoad;
class Tween;
}  // namespace engine

namespace game {

// Promises that are resolved by time, frames and conditions. With a context they need it to stay awake: when it does
// not, they are never resolved.
class PromiseTools {
 public:
  static Promise Duration(float seconds, bool scaledTime);  // of game time, or of real time
  static Promise WaitUntil(Component& context, std::function<bool()> condition);
  static Promise WaitFrame(Component& context) { return WaitFrames(context, 1); }
  static Promise WaitFrames(Component& context, int frames);  // at once for none
  static Promise WaitPhysicsStep(Component& context);         // at once inside a step
  static Promise Coroutine(Component& context, Routine routine);

  // Plays it. Resolved behind its last call; never, when it is stopped. Refuses a missing one.
  static Promise GetPromise(const Tween* tween, Ref<Referable> owner);
  static Promise GetPromise(const SceneLoad& load);
  static Promise GetPromise(Wait operation);  // whatever else a routine can wait for, such as Scenes::Unload
};

// The same, beginning when another promise is resolved.
class Promises {
 public:
  static Promise Duration(const Promise& promise, float seconds, bool scaledTime);
  static Promise WaitUntil(const Promise& promise, Component& context, std::function<bool()> condition);
  static Promise WaitFrame(const Promise& promise, Component& context) { return WaitFrames(promise, context, 1); }
  static Promise WaitFrames(const Promise& promise, Component& context, int frames);
  static Promise ThenCoroutine(const Promise& promise, std::function<Routine()> make, Component& behaviour);
};

}  // namespace game
