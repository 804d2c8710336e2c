#include "game/island/panels/PanelCloudController.h"

#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/parts/islandcommands/GSEvents.h"

namespace game {

void PanelCloudController::StartAnimation() {
  StopTweens(this);
  const Ref<Rect> area = Get<Rect>();
  const float side = 2 * area->Size().x, height = area->Position().y;
  area->SetPosition({side, height});
  Sequence steps;
  steps.Then(area->MoveTo({0, height}, 0.5f)).Pause(0.3f).Then(area->MoveTo({-side, height}, 0.5f));
  steps.Call([] { GSEvents::Tower().TriggerEvent("UI", "CLOSE", "PanelCloud"); });
  steps.Play(this);
}

}  // namespace game
