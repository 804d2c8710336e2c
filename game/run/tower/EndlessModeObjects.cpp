#include "game/run/tower/EndlessModeObjects.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"
#include "game/common/config/ModeConfigs.h"
#include "game/run/tower/EndlessGenerator.h"

namespace game {

void EndlessModeObjectHandler::OnEnabled() {
  EndlessGenerator::OnStateChanged.Add(this, &EndlessModeObjectHandler::Refresh);
  Refresh();
}
void EndlessModeObjectHandler::OnDisabled() {
  EndlessGenerator::OnStateChanged.Remove(this, &EndlessModeObjectHandler::Refresh);
}

void EndlessModeObjectHandler::Refresh() {
  follows_ = follows_ || Config<EndlessModeConfig>().IsEnabled;  // testers may switch the mode on later
  if (!follows_) return;
  const bool shown = (followSensitivity == 0 && EndlessGenerator::IsSelected() == FollowState) ||
                     (followSensitivity == 1 && EndlessGenerator::IsActive() == FollowState);
  if (canvasGroup) {
    canvasGroup->SetAlpha(shown ? 1.0f : 0.0f);
    canvasGroup->SetInteractable(shown);
    canvasGroup->SetBlocksTouches(shown);
  }
  if (gameObject) gameObject->SetActive(shown);
}

void OnEndlessModeChangedCallback::OnEnabled() {
  if (DeactivateObjectOnAbNotSelected && !Config<EndlessModeConfig>().IsEnabled) return Object().SetActive(false);
  EndlessGenerator::OnStateChanged.Add(this, &OnEndlessModeChangedCallback::Refresh);
  Refresh();
}
void OnEndlessModeChangedCallback::OnDisabled() {
  EndlessGenerator::OnStateChanged.Remove(this, &OnEndlessModeChangedCallback::Refresh);
}
void OnEndlessModeChangedCallback::Refresh() {
  EndlessGenerator::IsSelected() ? OnEndlessSelected.Raise() : OnEndlessUnselected.Raise();
}

void EndlessModeCosmeticWorld::OnCreated() {
  if (!Config<EndlessModeConfig>().WorldChange) onWorldChangeNotActive.Raise();
}

}  // namespace game
