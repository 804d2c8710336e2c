#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Curve.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Makes the ball brighter while its fever charges, and gold in fever. Changes only overrides of the skin's renderers,
// never the materials.
class FeverMaterialAnimationController : public Component {
 public:
  struct IntensitySettings {
    float intensity = 1.5f;
    float intensityDuration = 0.3f;
    Curve intensityCurve = Curve::EaseInOut();
  };
  struct ReturnSettings {
    float duration = 0.25f;
    Curve curve = Curve::EaseInOut();
  };

  struct BallColors {
    explicit BallColors(Color all) : main(all), mid(all), specular(all) {}
    Color main, mid, specular;
    std::vector<Color> ToArray() const { return {main, mid, specular}; }
  };

  std::vector<Ref<Renderer>> ballRenderers;  // renderers of the skin; BindSkin replaces them
  std::vector<std::string> colorProperties = {"_ColorMain", "_MidColor", "_SpecColor"};
  std::string intensityProperty = "_GlobalLightIntensity";
  IntensitySettings charging = {.intensity = 1.2f};
  ReturnSettings stopCharging;
  BallColors feverColor{{1, 0.9215686f, 0.0156863f, 1}};
  IntensitySettings fever;
  ReturnSettings stopFever;

  void BindSkin(Ref<GameObject> skin);  // call when the skin changes; charging and fever continue on the new skin
  void BindRenderers(const std::vector<Ref<Renderer>>& renderers);
  void UpdateState(bool isCharging, bool isFever);  // call in each frame; costs nothing while both values stay the same
  void PlayCharging() { Play(Phase::Charging, charging); }
  void PlayFever() { Play(Phase::Fever, fever); }
  void StopCharging() { Stop(Phase::Charging, stopCharging); }
  void StopFever() { Stop(Phase::Fever, stopFever); }
  // Fades to these colours. They stay until StopColors, or until charging, fever or a new skin ends them.
  void PlayColors(const std::vector<Color>& colors, float duration, const Curve& curve);
  void StopColors();
  void ResetColors();  // restores the colours at once

 protected:
  void OnDisabled() override { ResetColors(); }

 private:
  enum class Phase { Idle, Charging, Fever, Colors };
  struct RendererState {
    Ref<Renderer> renderer;
    Ref<Material> material;
    Overrides before;
    std::vector<Color> originalColors;  // colours before the first animation
    float originalIntensity = 0;
    std::vector<Color> fromColors;  // colours at the start of the current animation
    float fromIntensity = 0;
  };
  // Target of the colours: unchanged, the original ones, or those that Fade receives.
  enum class Goal { None, Before, Given };

  void Play(Phase next, const IntensitySettings& settings);
  void Stop(Phase expected, const ReturnSettings& settings);
  bool CaptureRenderers();
  void RestoreOverrides();
  void SetFeverColor();
  std::vector<Color> ReadColors(const RendererState& state) const;
  float ReadIntensity(const RendererState& state) const;
  Tween Fade(Goal goal, std::vector<Color> colors, std::optional<float> intensity, float seconds, const Curve& curve);

  std::vector<RendererState> states_;
  Playback animationTween_;
  Phase phase_ = Phase::Idle;
};

}  // namespace game
