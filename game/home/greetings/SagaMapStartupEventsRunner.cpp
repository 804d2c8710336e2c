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
  // Called even if no event may run: ShouldTrigger of some events counts the visits to the map.
  const Ref<SagaMapStartupEventBase> event = Next();
  const bool hasRoom = LevelBreak::HasRoomFor(LevelBreak::Screen::Greeting);
  if (realSeconds > 0) co_await RealSeconds(realSeconds);
  if (!event || !hasRoom) co_return;
  LevelBreak::Note(LevelBreak::Screen::Greeting);
  co_await event->Trigger();
}

}  // namespace game
