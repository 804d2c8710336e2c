#pragma once
#include "game/Game.h"

namespace game {

// Runs routines for code that has no component. They end with the scene in which the first of them was started.
class CoroutineManager : public Component {
 public:
  static CoroutineManager& Instance();  // made when there is none

  RoutineHandle StartExternalCoroutine(Routine routine) { return StartRoutine(std::move(routine)); }
  RoutineHandle StartExternalCoroutineDelayed(Routine routine, float realSeconds);
  void StopExternalCoroutine(RoutineHandle routine) { routine.Stop(); }
  void StopExternalCoroutineDelayed(RoutineHandle routine, float realSeconds);
};

}  // namespace game
