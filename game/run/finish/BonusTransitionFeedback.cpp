/*
 * Turns the look of the level golden during the bonus part. The start event swaps in copies of the
 * sky materials and the golden fever materials and colours the ball; each multiplier step then
 * moves the sky and the glow further along a colour ramp. What was replaced is remembered, and
 * Reset puts it back when a new tower is initialized, the component is disabled or the bonus
 * begins again. Late in each frame the level progress is copied to the replaced sky.
 */
#include "game/run/finish/BonusTransitionFeedback.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "game/run/ball/mc.h"
#include "game/run/effects/FeverMaterialAnimationController.h"
#include "game/run/effects/ParticleEffects.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
using Events = LevelFinishFeelEvents;

void BonusTransitionFeedback::OnEnabled() {
  // If the events are off, the component disables itself and subscribes to nothing.
  if (!Events::Enabled()) return SetEnabled(false);
  Events::BonusStarted.Add(this, &BonusTransitionFeedback::Begin);
  Events::MultiplierStepped.Add(this, &BonusTransitionFeedback::OnMultiplierStepped);
  Base::OnBaseInitialized.Add(this, &BonusTransitionFeedback::Reset);
}

void BonusTransitionFeedback::OnDisabled() {
  Events::BonusStarted.Remove(this, &BonusTransitionFeedback::Begin);
  Events::MultiplierStepped.Remove(this, &BonusTransitionFeedback::OnMultiplierStepped);
  Base::OnBaseInitialized.Remove(this, &BonusTransitionFeedback::Reset);
  Reset();
}

void BonusTransitionFeedback::Begin() {
  // Undoes an earlier start first; otherwise the golden materials would be saved as the ones to
  // restore.
  Reset();
  active_ = true;
  SwapBackground();
  SwapGoldFever();
  ColourBall();
  SetActive(bonusBallObject, true);
  ApplyRamp(0, shiftDuration, shiftEase, false);
}

void BonusTransitionFeedback::OnMultiplierStepped(int) {
  if (!active_) return;
  ++steps_;
  // The share of the ramp covered so far: with 8 steps to the full ramp, step 2 gives 0.25, and
  // step 10 gives 1.25, which is cut to 1 below. The lower bound of 1 prevents a division by zero.
  const float part = static_cast<float>(steps_) / static_cast<float>(std::max(stepsToFullRamp, 1));
  ApplyRamp(rampCurve.At(std::min(part, 1.0f)), stepDuration, Ease::OutQuad, true);
}

void BonusTransitionFeedback::Reset() {
  active_ = false;
  steps_ = 0;
  const Ref<LevelFinishFeelController> hud = Context();
  // The exchange comes first in the condition, so the flag is cleared even if the HUD is gone, and
  // a second Reset does not write old materials again.
  if (std::exchange(goldSwapped_, false) && hud && hud->colorScheme) {
    hud->colorScheme->mcRefGold = priorGoldFever_;
    hud->colorScheme->mcRefGlowGold = priorGoldGlow_;
  }
  if (ballMaterialAnimation_) ballMaterialAnimation_->StopColors();
  SetActive(bonusBallObject, false);
  for (const MaterialSwap& swap : swaps_) {
    // Restores only where the copy is still in place, so that a material set by other code in the
    // meantime is kept. The copy belongs to this class and is destroyed in either case.
    if (swap.renderer && swap.renderer->SharedMaterial(swap.index) == swap.instance) {
      swap.renderer->SetMaterial(swap.original, swap.index);
    }
    if (swap.instance) swap.instance->Destroy();
  }
  swaps_.clear();
  if (glowImage) StopTweens(glowImage);
  if (!glowLayer) return;
  StopTweens(glowLayer);
  glowLayer->SetAlpha(0);
}

// ---- golden materials ----

void BonusTransitionFeedback::SwapBackground() {
  const Ref<LevelFinishFeelController> hud = Context();
  const Ref<Camera> camera = hud ? hud->WorldCamera() : nullptr;
  if (!camera) return;
  for (const Ref<Renderer>& renderer : camera->Object().FindAllBelow<Renderer>()) {
    if (!renderer->Object().IsActiveInScene()) continue;
    for (int index = 0; index < renderer->MaterialCount(); ++index) SwapSky(*renderer, index);
  }
}

void BonusTransitionFeedback::SwapSky(Renderer& renderer, int index) {
  Ref<Material> original = renderer.SharedMaterial(index);
  // Either property marks a sky material; the rest of what hangs below the camera stays as it is.
  if (!original || (!original->Has("_TopColor") && !original->Has("_MiddleColor"))) return;
  const std::string name = original->LogName();
  Material& instance = original->Copy(name + " (Bonus)");
  renderer.SetMaterial(instance, index);
  if (!original) original = instance.Copy(name);  // the renderer owned its material and has just destroyed it
  // The index is kept with the renderer, as one renderer can have several sky materials and each
  // gets its own copy.
  swaps_.push_back({renderer, index, original, instance});
}

void BonusTransitionFeedback::SwapGoldFever() {
  const Ref<LevelFinishFeelController> hud = Context();
  const Ref<game::colorSchemen> colors = hud ? hud->colorScheme : nullptr;
  if (!colors || !goldFeverMaterial) return;
  // Both are saved even if only the first is replaced, since Reset writes both back.
  priorGoldFever_ = colors->mcRefGold;
  priorGoldGlow_ = colors->mcRefGlowGold;
  colors->mcRefGold = goldFeverMaterial;
  if (goldGlowMaterial) colors->mcRefGlowGold = goldGlowMaterial;
  goldSwapped_ = true;
  colors->GlowOff();
}

void BonusTransitionFeedback::ColourBall() {
  const Ref<mc> ball = mc::Instance();
  // A ball with the original fever effects keeps its colours.
  if (!ball || ball->UsesOriginalFeverVFX || !goldFeverMaterial) return;
  if (!ballMaterialAnimation_) ballMaterialAnimation_ = ball->Get<FeverMaterialAnimationController>();
  if (!ballMaterialAnimation_) return;
  const auto color = [&](const char* property) { return goldFeverMaterial->Color(property); };
  ballMaterialAnimation_->PlayColors({color("_ColorMain"), color("_MidColor"), color("_SpecColor")}, ballGoldDuration,
                                     ballGoldCurve);
}

void BonusTransitionFeedback::ApplyRamp(float position, float seconds, Ease ease, bool flashes) {
  const Color upper = backgroundMidColors.At(position), lower = backgroundMainColors.At(position);
  for (const MaterialSwap& swap : swaps_) {
    if (!swap.instance) continue;
    StopTweens(swap.instance);
    // A sky without "_TopColor" is taken as radial: its middle gets the upper colour and its
    // outside the lower one. Other skies get them at the top and the bottom.
    const bool isRadial = !swap.instance->Has("_TopColor");
    swap.instance->ColorTo(isRadial ? "_MiddleColor" : "_TopColor", upper, seconds).Ease(ease).Play(this);
    swap.instance->ColorTo(isRadial ? "_OuterColor" : "_BottomColor", lower, seconds).Ease(ease).Play(this);
  }
  if (glowImage) {
    StopTweens(glowImage);
    glowImage->ColorTo(upper, seconds).Ease(ease).Play(this);
  }
  if (glowLayer) Glow(position, seconds, ease, flashes);
}

void BonusTransitionFeedback::Glow(float position, float seconds, Ease ease, bool flashes) {
  // The resting brightness for this point of the ramp: from 0.2 to 0.6, a position of 0.5 gives
  // 0.4.
  const float alpha = Mix(glowAlphaStart, glowAlphaMax, position);
  StopTweens(glowLayer);
  if (!flashes) {
    glowLayer->FadeTo(alpha, seconds).Ease(ease).Play(this);
    return;
  }
  Sequence flash;
  // A step first overshoots and then settles: with a flash of 0.3, an alpha of 0.4 goes to 0.7 and
  // back, while 0.9 stops at 1.
  flash.Then(glowLayer->FadeTo(std::min(alpha + glowStepFlash, 1.0f), glowFlashDuration));
  flash.Then(glowLayer->FadeTo(alpha, seconds));
  flash.Play(this);
}

// Copies the progress of the level to the golden sky, since the game changes only the original material.
void BonusTransitionFeedback::OnLateFrame() {
  for (const MaterialSwap& swap : swaps_) {
    // Sky materials without this property are skipped. After Reset there is nothing to copy, as
    // the list is empty.
    if (!active_ || !swap.original || !swap.instance || !swap.original->Has("_LevelProgress")) continue;
    swap.instance->SetNumber("_LevelProgress", swap.original->Number("_LevelProgress"));
  }
}

}  // namespace game
