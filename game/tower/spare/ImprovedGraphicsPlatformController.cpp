#include "game/tower/spare/ImprovedGraphicsPlatformController.h"

#include "base/Log.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "game/config/LookConfigs.h"
#include "game/kits/collections/Objects.h"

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
    if (!renderer) continue;
    renderer->SetEnabled(false);
    renderer->Object().SetActive(false);
  }
}

void ImprovedGraphicsPlatformController::SwitchToBaseGraphics() {
  const auto report = [this](const char* missing) {
    LogError("[ImprovedGraphics] '{}' has a missing {} reference; skipping it while switching to base graphics.",
             Object().Name(), missing);
  };
  for (const Ref<GameObject>& object : improvedGraphicObjects) {
    object ? object->SetActive(false) : report("improved graphic");
  }
  for (const Ref<Renderer>& renderer : baseGraphicRenderers) {
    if (!renderer) {
      report("base renderer");
      continue;
    }
    renderer->SetEnabled(true);
    renderer->Object().SetActive(true);
  }
}

}  // namespace game
