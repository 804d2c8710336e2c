#include "game/flow/SagaMapStartupEventsRunner.h"

#include "game/flow/SceneLoader.h"
#include "game/meta/rewards/chests/ChestRoadManager.h"
#include "game/ui/navbar/NavBarManager.h"

namespace game {

void SagaMapStartupEventsRunner::OnStart() {
  if (const Ref<SceneLoader> scenes = SceneLoader::Instance()) {
    scenes->OnSagaMapActiveChanged.Add(this, &SagaMapStartupEventsRunner::OnSagaMapActiveChanged);
  }
}

void SagaMapStartupEventsRunner::OnSagaMapActiveChanged(bool active) {
  if (!active) return;
  StopRoutines();
  const bool isGreeted = ChestRoadManager::IsChestDue() || NavBarManager::IsMasterNew();  // and once is enough
  if (!isGreeted) StartRoutine(RunFirst());
}

Routine SagaMapStartupEventsRunner::RunFirst() {
  for (const Ref<SagaMapStartupEventBase>& event : events) {
    if (event && event->ShouldTrigger()) co_return co_await event->Trigger();
  }
}

}  // namespace game
