#include "game/presentation/BonusEndPlatformView.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/config/RunConfigs.h"
#include "game/kits/HapticController.h"
#include "game/presentation/LevelFinishFeelEvents.h"

namespace game {

void BonusEndPlatformView::Setup(int value, Ref<Material> material) {
  Value = value;
  PlatformColor.reset();
  if (!material) return;
  if (material->Has("_ColorMain")) PlatformColor = material->Color("_ColorMain");
  for (const Ref<Renderer>& renderer : Object().FindAllBelow<Renderer>()) {
    renderer->SetMaterial(material);
    _renderers.push_back(renderer);
  }
}

void BonusEndPlatformView::OnTriggerEnter(Collider&) {
  if (_hit) return;
  _hit = true;
  HapticController::Play(HapticPreset::Light);
  if (Value > 0) LevelFinishFeelEvents::RaiseMultiplierStepped(Value);
}

void BonusEndPlatformView::Highlight() {
  if (!Config<GraphicSettingsConfig>().bonusEndBlinkPlatform) return;
  for (const Ref<Renderer>& renderer : _renderers) {
    if (!renderer) continue;
    renderer->OwnMaterial().ColorTo("_ColorMain", Color::White, 0.2f).Ease(Ease::Linear).BackAndForth(10).Play(this);
  }
}

}  // namespace game
