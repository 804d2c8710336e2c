/*
 * Turns waits, routines, tweens and conditions into promises that are resolved when the awaited
 * thing ends. The PromiseTools functions start at once, while the Promises functions first wait
 * for another promise and then call them. Where a component is given, the routine runs on it; if
 * that routine is stopped early, its promise stays unresolved.
 */
#include "spare/common/PromiseTools.h"

#include <utility>

#include "base/Errors.h"
#include "engine/platform/Clock.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Motion.h"

namespace game {

static Routine Run(Wait wait, Promise promise) {
  co_await std::move(wait);
  promise.Resolve();
}
Promise PromiseTools::GetPromise(Wait operation) {
  const Promise promise;
  Routines::Start(Run(std::move(operation), promise), nullptr);
  return promise;
}
Promise PromiseTools::GetPromise(const SceneLoad& load) { return GetPromise(load.Ended()); }

Promise PromiseTools::Duration(float seconds, bool scaledTime) {
  if (seconds <= 0) return Promise::Resolved();
  return GetPromise(scaledTime ? Seconds(seconds) : ForegroundSeconds(seconds));
}

Promise PromiseTools::WaitUntil(Component& context, std::function<bool()> condition) {
  // The condition is tried once right away, so no routine is needed if it already holds.
  if (Given(condition, "condition")()) return Promise::Resolved();
  // The condition is passed as a parameter, because a routine keeps its parameters but not the
  // captures of its lambda, which is destroyed at the end of this statement.
  return Coroutine(context, [](std::function<bool()> wanted) -> Routine { co_await Until(wanted); }(condition));
}

static Routine Frames(int count) {
  for (; count > 0; --count) co_await NextFrame();
}
Promise PromiseTools::WaitFrames(Component& context, int frames) {
  return frames > 0 ? Coroutine(context, Frames(frames)) : Promise::Resolved();
}

static Routine NextStep() { co_await PhysicsStep(); }
Promise PromiseTools::WaitPhysicsStep(Component& context) {
  // Inside a physics step there is nothing to wait for.
  return Clock::IsInStep() ? Promise::Resolved() : Coroutine(context, NextStep());
}

static Routine RunThenResolve(Routine routine, Promise promise) {
  // If the routine throws, Resolve is not reached and later steps do not run.
  co_await std::move(routine);
  promise.Resolve();
}
Promise PromiseTools::Coroutine(Component& context, Routine routine) {
  const Promise promise;
  context.StartRoutine(RunThenResolve(std::move(routine), promise));
  return promise;
}

Promise PromiseTools::GetPromise(const Tween* tween, Ref<Referable> owner) {
  if (!tween) throw ArgumentError("Tween is null", "tween");
  const Promise promise;
  engine::WithLastCall(*tween, [promise] { promise.Resolve(); }).Play(owner);
  return promise;
}

// ---- waiting for another promise ----

// Does nothing if the context was destroyed in the meantime. In this case, the returned promise is never resolved.
template <class Next>
static Promise Behind(const Promise& promise, Component& context, Next next) {
  return promise.Then([owner = Ref<Component>(context), next] { return owner ? next(*owner) : Promise(); });
}

Promise Promises::Duration(const Promise& promise, float seconds, bool scaledTime) {
  // Hands back the same promise, since there is no time to add.
  if (seconds <= 0) return promise;
  return promise.Then([=] { return PromiseTools::Duration(seconds, scaledTime); });
}
Promise Promises::WaitUntil(const Promise& promise, Component& context, std::function<bool()> condition) {
  // Checked now, so that an error reaches the caller; inside a step, an exception would only be
  // logged.
  Given(condition, "condition");
  return Behind(promise, context, [=](Component& owner) { return PromiseTools::WaitUntil(owner, condition); });
}
Promise Promises::WaitFrames(const Promise& promise, Component& context, int frames) {
  return Behind(promise, context, [=](Component& owner) { return PromiseTools::WaitFrames(owner, frames); });
}
// Keeps `make` alive, since the routine uses its captures until it ends.
static Routine Make(std::function<Routine()> make) { co_await make(); }
Promise Promises::ThenCoroutine(const Promise& promise, std::function<Routine()> make, Component& behaviour) {
  Given(make, "make");
  // `make` is called only after the promise is resolved, so the routine does not exist before.
  return Behind(promise, behaviour, [=](Component& owner) { return PromiseTools::Coroutine(owner, Make(make)); });
}

}  // namespace game
