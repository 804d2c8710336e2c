/*
 * Turns waits and routines into promises: a small routine awaits the operation and then resolves a
 * copy of the promise that the caller has received. Where there is nothing to wait for, most
 * methods return a resolved promise without starting a routine.
 */
#include "game/kits/PromiseTools.h"

#include <utility>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"

namespace game {

static Routine Run(Wait wait, Promise promise) {
  co_await std::move(wait);
  promise.Resolve();
}
static Promise After(Referable* owner, Wait wait) {
  const Promise promise;
  Routines::Start(Run(std::move(wait), promise), owner);
  return promise;
}

Promise PromiseTools::Duration(float seconds, bool scaledTime) {
  // Zero and negative times do not even cost a frame.
  if (seconds <= 0) return Promise::Resolved();
  return After(nullptr, scaledTime ? Seconds(seconds) : RealSeconds(seconds));
}

Promise PromiseTools::WaitUntil(Component& context, std::function<bool()> condition) {
  if (condition()) return Promise::Resolved();
  // The condition is a parameter, not a capture: the lambda is gone after this line, while
  // parameters are kept with the suspended routine.
  return Coroutine(context, [](std::function<bool()> wanted) -> Routine { co_await Until(wanted); }(condition));
}

static Routine Frames(int count) {
  // For zero or fewer frames the routine ends without waiting.
  for (; count > 0; --count) co_await NextFrame();
}
Promise PromiseTools::WaitFrames(Component& context, int frames) { return Coroutine(context, Frames(frames)); }

static Routine NextStep() { co_await PhysicsStep(); }
Promise PromiseTools::WaitPhysicsStep(Component& context) {
  return Clock::IsInStep() ? Promise::Resolved() : Coroutine(context, NextStep());
}

static Routine RunThenResolve(Routine routine, Promise promise) {
  co_await std::move(routine);
  // Reached only if the routine ends normally; if it throws or is stopped, the promise stays
  // unresolved.
  promise.Resolve();
}
Promise PromiseTools::Coroutine(Component& context, Routine routine) {
  const Promise promise;
  context.StartRoutine(RunThenResolve(std::move(routine), promise));
  return promise;
}

Promise PromiseTools::GetPromise(const Playback& tween) { return After(nullptr, tween.Ended()); }
Promise PromiseTools::GetPromise(const SceneLoad& load) { return After(nullptr, load.Ended()); }

}  // namespace game
