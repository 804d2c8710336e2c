#pragma once
#include <vector>

#include "base/Curve.h"
#include "base/Gradient.h"
#include "engine/tween/Tween.h"
#include "game/run/finish/LevelFinishFeelController.h"

namespace game {
class FeverMaterialAnimationController;

// Turns the world gold while the ball falls through the multipliers, more with each step.
class BonusTransitionFeedback : public LevelFinishFeelFeature {
 public:
  // Colours of the upper and the lower sky, from the start of the bonus end to the step `stepsToFullRamp`.
  Gradient backgroundMidColors, backgroundMainColors;
  float shiftDuration = 0.5f;
  Ease shiftEase = Ease::OutQuad;
  int stepsToFullRamp = 15;
  Curve rampCurve = Curve::EaseInOut();
  float stepDuration = 0.25f;
  Ref<Group> glowLayer;  // covers the screen
  Ref<Picture> glowImage;
  float glowAlphaStart = 0.2f, glowAlphaMax = 0.65f;
  float glowStepFlash = 0.2f, glowFlashDuration = 0.08f;
  Ref<Material> goldFeverMaterial, goldGlowMaterial;
  float ballGoldDuration = 0.25f;
  Curve ballGoldCurve = Curve::EaseInOut();
  Ref<GameObject> bonusBallObject;  // shown during the bonus end

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  struct MaterialSwap {
    Ref<Renderer> renderer;
    int index = 0;  // the material's index on the renderer
    Ref<Material> original, instance;
  };

  void Begin();
  void OnMultiplierStepped(int value);
  void Reset();
  void SwapBackground();
  void SwapSky(Renderer& renderer, int index);
  void SwapGoldFever();
  void ColourBall();
  void ApplyRamp(float position, float seconds, Ease ease, bool flashes);
  void Glow(float position, float seconds, Ease ease, bool flashes);

  std::vector<MaterialSwap> swaps_;
  bool active_ = false;
  int steps_ = 0;
  bool goldSwapped_ = false;
  Ref<Material> priorGoldFever_, priorGoldGlow_;
  Ref<FeverMaterialAnimationController> ballMaterialAnimation_;
};

}  // namespace game
