#include "game/home/greetings/SagaMapStartupEventsRunner.h"

#include "game/common/helpers/Expected.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

void SagaMapStartupEventsRunner::OnCreated() {
  if (const Ref<SceneLoader> scenes = Expected<SceneLoader>()) {
    scenes->OnSagaMapActiveChanged.Add(this, &SagaMapStartupEventsRunner::OnSagaMapActiveChanged);
  }
}

void SagaMapStartupEventsRunner::OnSagaMapActiveChanged(bool active) {
  if (!active) return;
  StopRoutines();
  StartRoutine(RunFirst());
}

Ref<SagaMapStartupEventBase> SagaMapStartupEventsRunner::Next() {
  for (const Ref<SagaMapStartupEventBase>& event : events) {
    if (event && event->ShouldTrigger()) return event;
  }
  return nullptr;
}

Routine SagaMapStartupEventsRunner::RunFirst(float realSeconds) {
  // Asks no event that must wait: the survey may only come the first time that it is asked.
  const bool hasRoom = LevelBreak::HasRoomFor(LevelBreak::Screen::Greeting);
  const Ref<SagaMapStartupEventBase> event = hasRoom ? Next() : nullptr;
  if (realSeconds > 0) co_await RealSeconds(realSeconds);
  if (!event) co_return;
  LevelBreak::Note(LevelBreak::Screen::Greeting);
  co_await event->Trigger();
}

}  // namespace game
