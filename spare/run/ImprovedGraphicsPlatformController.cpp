/*
 * Applies the configured look each time the component is enabled, switching the improved objects
 * one way and the base renderers the other. Each switch sets both lists, so it does not depend on
 * which look was shown before and can be repeated.
 */
#include "spare/run/ImprovedGraphicsPlatformController.h"

#include "base/Log.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/Objects.h"

namespace game {

void ImprovedGraphicsPlatformController::OnEnabled() {
  if (Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics()) {
    SwitchToImprovedGraphics();
  } else {
    SwitchToBaseGraphics();
  }
}

void ImprovedGraphicsPlatformController::SwitchToImprovedGraphics() {
  SetActiveAll(improvedGraphicObjects, true);
  for (const Ref<Renderer>& renderer : baseGraphicRenderers) {
    // An empty entry is skipped silently here, while the switch to base graphics logs it.
    if (!renderer) continue;
    renderer->SetEnabled(false);
    renderer->Object().SetActive(false);
  }
}

void ImprovedGraphicsPlatformController::SwitchToBaseGraphics() {
  for (const Ref<GameObject>& object : improvedGraphicObjects) {
    if (!object) {
      LogError(
          "[ImprovedGraphics] '{}' has a missing improved graphic reference; skipping it while switching to base "
          "graphics.",
          Object().Name());
      // Going on with the loop lets the remaining objects switch in spite of one missing
      // reference.
      continue;
    }
    object->SetActive(false);
  }
  for (const Ref<Renderer>& renderer : baseGraphicRenderers) {
    if (!renderer) {
      LogError(
          "[ImprovedGraphics] '{}' has a missing base renderer reference; skipping it while switching to base "
          "graphics.",
          Object().Name());
      continue;
    }
    // The other switch turns off both the renderer and its object, so both must be turned on again
    // for it to be drawn.
    renderer->SetEnabled(true);
    renderer->Object().SetActive(true);
  }
}

}  // namespace game
