/*
 * Runs one fade each time the object is enabled: the sequence scales the original opacity by a
 * curve, then gives the object back to PoolManager.
 */
#include "spare/run/PlayerDecalAnimator.h"

#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/PoolManager.h"

namespace game {

void PlayerDecalAnimator::OnCreated() {
  if (!Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics()) return Destroy();
  // Read once, before a fade overwrites the property; a later read could take a faded value for
  // the original.
  if (renderer && renderer->overrides.Has("_Transparency")) authored_ = renderer->overrides.Number("_Transparency");
}

void PlayerDecalAnimator::OnEnabled() {
  Sequence fading;
  fading.Then(Change(0, 1, lifetime, [this](double share) { Show(static_cast<float>(share)); }).Ease(Ease::Linear));
  fading.Call([this] {
    const Ref<PoolManager> pools = PoolManager::Instance();
    if (pools) pools->FreeInstance(Constants::ABTests::Splash::c_SPLASH_ID(), Object());
  });
  fading.Play(this);
}

// Otherwise the sequence of an object that is disabled early could run on and return it to the
// pool during its next use.
void PlayerDecalAnimator::OnDisabled() { StopTweens(this); }

void PlayerDecalAnimator::Show(float share) {
  if (renderer) renderer->overrides.SetNumber("_Transparency", authored_ * opacityOverLifetime.At(share));
}

}  // namespace game
