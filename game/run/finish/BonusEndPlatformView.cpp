/*
 * Sets up a multiplier platform and reacts when something enters its trigger. Setup writes the
 * value on the kind of label in use, gives the material to the other renderers and records them,
 * and Highlight later blinks exactly these. The first touch vibrates and reports the multiplier to
 * the finish events.
 */
#include "game/run/finish/BonusEndPlatformView.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/common/config/LookConfigs.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/finish/BonusEndMultiplierLabels.h"
#include "game/run/finish/LevelFinishFeelEvents.h"

namespace game {

void BonusEndPlatformView::Setup(int value, Ref<Material> material) {
  Value = value;
  ShowValue();
  PlatformColor.reset();
  // Without a material the platform keeps its look, and this call records no pieces for Highlight.
  if (!material) return;
  if (material->Has("_ColorMain")) PlatformColor = material->Color("_ColorMain");
  for (const Ref<Renderer>& renderer : Object().FindAllBelow<Renderer>()) {
    // Labels keep their own materials, so renderers under a label are neither changed nor
    // recorded.
    if (renderer->FindAbove<BonusEndMultiplierPlatformLabel>()) continue;
    if (renderer->FindAbove<BonusEndMultiplierBillboardLabel>()) continue;
    renderer->SetMaterial(material);
    renderers_.push_back(renderer);
  }
}

// Writes the value on the labels. There are labels of two kinds; destroys the kind that the configuration does not use.
void BonusEndPlatformView::ShowValue() {
  const std::string text = std::to_string(Value) + "x";
  const bool onPlatform = Config<GraphicSettingsConfig>().bonusEndMultipliersOnPlatforms;
  for (const Ref<BonusEndMultiplierPlatformLabel>& label : Object().FindAllBelow<BonusEndMultiplierPlatformLabel>()) {
    if (onPlatform) {
      label->SetText(text);
    } else {
      label->Object().Destroy();
    }
  }
  const Ref<BonusEndMultiplierBillboardLabel> upright = Object().FindBelow<BonusEndMultiplierBillboardLabel>();
  if (!upright) return;
  if (onPlatform) {
    upright->Object().Destroy();
  } else {
    upright->SetText(text);
  }
}

void BonusEndPlatformView::OnTriggerEnter(Collider&) {
  // The flag is not cleared again, so a ball that bounces neither vibrates nor reports twice.
  if (hit_) return;
  hit_ = true;
  HapticController::Play(HapticPreset::Light);
  // The first platform has the value 0: it vibrates but does not count as a step.
  if (Value > 0) LevelFinishFeelEvents::RaiseMultiplierStepped(Value);
}

void BonusEndPlatformView::Highlight() {
  if (!Config<GraphicSettingsConfig>().bonusEndBlinkPlatform) return;
  FinishTweens(this);  // restores the platform's own colour before the new blink
  for (const Ref<Renderer>& renderer : renderers_) {
    if (!renderer) continue;
    for (const char* part : {"_MidColor", "_ColorMain"}) {
      // Tweens the renderer's own material, so that other platforms with the same shared material
      // do not blink.
      renderer->OwnMaterial().ColorTo(part, Color::White, 0.2f).Ease(Ease::Linear).BackAndForth(10).Play(this);
    }
  }
}

}  // namespace game
