#include "game/home/greetings/SagaMapStartupEventsRunner.h"

#include "game/home/chests/ChestRoadManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbar/NavBarManager.h"

namespace game {

void SagaMapStartupEventsRunner::OnCreated() {
  if (const Ref<SceneLoader> scenes = SceneLoader::Instance()) {
    scenes->OnSagaMapActiveChanged.Add(this, &SagaMapStartupEventsRunner::OnSagaMapActiveChanged);
  }
}

void SagaMapStartupEventsRunner::OnSagaMapActiveChanged(bool active) {
  if (!active) return;
  StopRoutines();
  StartRoutine(RunFirst());
}

bool SagaMapStartupEventsRunner::IsMapGreeting() {
  return ChestRoadManager::IsAnyDue() || NavBarManager::IsMasterNew();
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
  const bool isGreeted = greetsOnce && (IsMapGreeting() || LevelBreak::IsLong());
  if (realSeconds > 0) co_await RealSeconds(realSeconds);
  if (!event || isGreeted) co_return;
  LevelBreak::Prolong();
  co_await event->Trigger();
}

}  // namespace game
