#pragma once
#include <functional>

#include "game/common/Game.h"
#include "spare/common/Promise.h"

namespace engine {
class SceneLoad;
class Tween;
}  // namespace engine

namespace game {

// Promises that are resolved after some time, after some frames, or when a condition is true. If the object of
// `context` is deactivated or destroyed before, the promise is never resolved.
class PromiseTools {
 public:
  static Promise Duration(float seconds, bool scaledTime);  // scaledTime: game time, otherwise Clock::ForegroundTime
  static Promise WaitUntil(Component& context, std::function<bool()> condition);
  static Promise WaitFrame(Component& context) { return WaitFrames(context, 1); }
  static Promise WaitFrames(Component& context, int frames);  // 0 frames: resolved at once
  static Promise Coroutine(Component& context, Routine routine);

  // Plays the tween. Resolved after its last callback; never if it is stopped. Throws if the tween is null.
  static Promise GetPromise(const Tween* tween, Ref<Referable> owner);
  static Promise GetPromise(const SceneLoad& load);
  // For other operations that a routine can wait for, such as Scenes::Unload.
  static Promise GetPromise(Wait operation);

  // ---- for callers outside this game ----
  static Promise WaitPhysicsStep(Component& context);  // resolved at once inside a physics step
};

// The functions of PromiseTools, but each starts when another promise is resolved.
class Promises {
 public:
  static Promise Duration(const Promise& promise, float seconds, bool scaledTime);
  static Promise WaitUntil(const Promise& promise, Component& context, std::function<bool()> condition);
  static Promise WaitFrame(const Promise& promise, Component& context) { return WaitFrames(promise, context, 1); }
  static Promise WaitFrames(const Promise& promise, Component& context, int frames);

  // ---- for callers outside this game ----
  static Promise ThenCoroutine(const Promise& promise, std::function<Routine()> make, Component& behaviour);
};

}  // namespace game
