#include "game/run/effects/FeverMaterialAnimationController.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "game/run/ballskins/SkinVisual.h"

namespace game {

void FeverMaterialAnimationController::BindSkin(Ref<GameObject> skin) {
  const Ref<SkinVisual> visual = skin ? skin->Get<SkinVisual>() : nullptr;
  if (visual) return BindRenderers(visual->Renderers());
  std::vector<Ref<Renderer>> found = skin ? skin->FindAllBelow<Renderer>() : std::vector<Ref<Renderer>>();
  std::erase_if(found, [](const Ref<Renderer>& renderer) { return !renderer->Object().IsActiveInScene(); });
  BindRenderers(found);
}

void FeverMaterialAnimationController::BindRenderers(const std::vector<Ref<Renderer>>& renderers) {
  const Phase shown = phase_;
  ResetColors();
  ballRenderers = renderers;
  if (shown == Phase::Fever) PlayFever();
  if (shown == Phase::Charging) PlayCharging();
}

void FeverMaterialAnimationController::UpdateState(bool isCharging, bool isFever) {
  if (isFever) return PlayFever();
  StopFever();
  if (isCharging) {
    PlayCharging();
  } else {
    StopCharging();
  }
}

void FeverMaterialAnimationController::Play(Phase next, const IntensitySettings& settings) {
  if (phase_ == next || !IsAwake() || !CaptureRenderers()) return;
  animationTween_.Stop();
  phase_ = next;
  if (next == Phase::Fever) SetFeverColor();
  animationTween_ =
      Fade(Goal::None, {}, settings.intensity, settings.intensityDuration, settings.intensityCurve).Play(this);
}

void FeverMaterialAnimationController::Stop(Phase expected, const ReturnSettings& settings) {
  if (phase_ != expected) return;
  phase_ = Phase::Idle;
  animationTween_.Stop();
  Sequence back;
  back.Then(Fade(Goal::Before, {}, std::nullopt, settings.duration, settings.curve));
  back.Call([this] { RestoreOverrides(); });
  animationTween_ = back.Play(this);
}

void FeverMaterialAnimationController::PlayColors(const std::vector<Color>& colors, float duration,
                                                  const Curve& curve) {
  if (colors.empty() || !IsAwake() || !CaptureRenderers()) return;
  animationTween_.Stop();
  phase_ = Phase::Colors;
  animationTween_ = Fade(Goal::Given, colors, std::nullopt, duration, curve).Play(this);
}
void FeverMaterialAnimationController::StopColors() { Stop(Phase::Colors, stopFever); }

void FeverMaterialAnimationController::ResetColors() {
  animationTween_.Stop();
  phase_ = Phase::Idle;
  RestoreOverrides();
}

// ---- the renderers ----

bool FeverMaterialAnimationController::CaptureRenderers() {
  if (!states_.empty()) return true;
  for (const Ref<Renderer>& renderer : ballRenderers) {
    const Ref<Material> material = renderer ? renderer->SharedMaterial() : nullptr;
    if (!material) continue;
    RendererState& state = states_.emplace_back();
    state.renderer = renderer;
    state.material = material;
    state.before = renderer->overrides;
    state.originalColors = ReadColors(state);
    state.originalIntensity = ReadIntensity(state);
  }
  return !states_.empty();
}

void FeverMaterialAnimationController::RestoreOverrides() {
  for (const RendererState& state : states_) {
    if (state.renderer) state.renderer->overrides = state.before;
  }
  states_.clear();
}

std::vector<Color> FeverMaterialAnimationController::ReadColors(const RendererState& state) const {
  std::vector<Color> colors;
  for (const std::string& property : colorProperties) {
    const bool overridden = state.renderer && state.renderer->overrides.Has(property);
    colors.push_back(overridden ? state.renderer->overrides.Color(property) : state.material->Color(property));
  }
  return colors;
}

float FeverMaterialAnimationController::ReadIntensity(const RendererState& state) const {
  const bool overridden = state.renderer && state.renderer->overrides.Has(intensityProperty);
  return overridden ? state.renderer->overrides.Number(intensityProperty) : state.material->Number(intensityProperty);
}

// Does not clamp `part`, since a curve may go beyond its end.
static Color Between(Color from, Color to, float part) {
  return {std::lerp(from.r, to.r, part), std::lerp(from.g, to.g, part), std::lerp(from.b, to.b, part),
          std::lerp(from.a, to.a, part)};
}

static void Show(Overrides& overrides, const Material& material, const std::vector<std::string>& properties,
                 const std::vector<Color>& from, const std::vector<Color>& to, float part) {
  for (std::size_t i = 0; i < std::min({properties.size(), from.size(), to.size()}); ++i) {
    if (material.Has(properties[i])) overrides.SetColor(properties[i], Between(from[i], to[i], part));
  }
}

void FeverMaterialAnimationController::SetFeverColor() {
  const std::vector<Color> colors = feverColor.ToArray();
  const std::size_t count = std::min(colorProperties.size(), colors.size());
  for (const RendererState& state : states_) {
    if (!state.renderer || !state.material) continue;
    for (std::size_t i = 0; i < count; ++i) {
      if (state.material->Has(colorProperties[i])) {
        state.renderer->overrides.SetColor(colorProperties[i], colors[i]);
      }
    }
  }
}

// Fades from the current colours and intensity. If `intensity` is empty, returns to the original intensity.
Tween FeverMaterialAnimationController::Fade(Goal goal, std::vector<Color> colors, std::optional<float> intensity,
                                             float seconds, const Curve& curve) {
  for (RendererState& state : states_) {
    if (!state.renderer || !state.material) continue;
    state.fromColors = ReadColors(state);
    state.fromIntensity = ReadIntensity(state);
  }
  const auto show = [this, goal, colors = std::move(colors), intensity](double progress) {
    const auto part = static_cast<float>(progress);
    for (const RendererState& state : states_) {
      if (!state.renderer || !state.material) continue;
      Overrides& overrides = state.renderer->overrides;
      if (goal != Goal::None) {
        Show(overrides, *state.material, colorProperties, state.fromColors,
             goal == Goal::Given ? colors : state.originalColors, part);
      }
      if (!state.material->Has(intensityProperty)) continue;
      overrides.SetNumber(intensityProperty,
                          std::lerp(state.fromIntensity, intensity.value_or(state.originalIntensity), part));
    }
  };
  return Change(0, 1, seconds, show).Ease(curve);
}

}  // namespace game
