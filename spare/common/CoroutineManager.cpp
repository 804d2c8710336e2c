/*
 * Lends a component in the active scene to code that needs to run routines. A delayed start or
 * stop is itself a routine that waits first.
 */
#include "spare/common/CoroutineManager.h"

#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"

namespace game {

CoroutineManager& CoroutineManager::Instance() {
  static Ref<CoroutineManager> instance;
  // The reference becomes null when the object is destroyed with its scene, so the next call makes
  // a new one.
  if (!instance) instance = Scenes::Active().AddObject("[CoroutineManager]").Add<CoroutineManager>();
  return *instance;
}

static Routine RunLater(Routine routine, float realSeconds) {
  co_await ForegroundSeconds(realSeconds);
  co_await std::move(routine);
}
RoutineHandle CoroutineManager::StartExternalCoroutineDelayed(Routine routine, float realSeconds) {
  // The handle belongs to the wrapper, so stopping it during the wait keeps the routine from
  // starting.
  return StartRoutine(RunLater(std::move(routine), realSeconds));
}

static Routine StopLater(RoutineHandle routine, float realSeconds) {
  co_await ForegroundSeconds(realSeconds);
  routine.Stop();
}
void CoroutineManager::StopExternalCoroutineDelayed(RoutineHandle routine, float realSeconds) {
  StartRoutine(StopLater(routine, realSeconds));
}

}  // namespace game
