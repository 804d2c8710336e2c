#pragma once
#include "game/common/Game.h"

namespace game {

// Runs routines for code without a component. They end together with the scene in which the first of them was started.
class CoroutineManager : public Component {
 public:
  static CoroutineManager& Instance();  // created at the first call

  RoutineHandle StartExternalCoroutine(Routine routine) { return StartRoutine(std::move(routine)); }
  RoutineHandle StartExternalCoroutineDelayed(Routine routine, float realSeconds);
  void StopExternalCoroutine(RoutineHandle routine) { routine.Stop(); }
  void StopExternalCoroutineDelayed(RoutineHandle routine, float realSeconds);
};

}  // namespace game
