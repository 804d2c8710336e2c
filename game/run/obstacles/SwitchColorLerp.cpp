#include "game/run/obstacles/SwitchColorLerp.h"

#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/common/helpers/Expected.h"
#include "game/run/tower/ThemeManager.h"

namespace game {

static Color Times(Color color, float factor) {
  return {color.r * factor, color.g * factor, color.b * factor, color.a * factor};
}

void SwitchColorLerp::OnStart() {
  if (const Ref<Renderer> look = Get<Renderer>()) myMaterial_ = look->OwnMaterial();
  if (const Ref<ThemeManager> themes = Expected<ThemeManager>()) BaseColor = themes->GetGreenColor();
  InterpolatingColor = Times(BaseColor, 0.5f);
  flashing_ = autoStart;
  if (movingPlatform && myMaterial_) movingPlatform->SetMaterial(myMaterial_);
}

// Fades to the other colour and back once per second.
void SwitchColorLerp::OnFrame() {
  if (!flashing_ || !myMaterial_) return;
  const float t = 1 - std::abs(static_cast<float>(std::fmod(2 * Clock::GameTime(), 2)) - 1);
  myMaterial_->SetColor("_ColorMain", Mix(BaseColor, InterpolatingColor, t));
  myMaterial_->SetColor("_MidColor", Mix(Times(BaseColor, 2), Times(InterpolatingColor, 1.5f), t));
  myMaterial_->SetColor("_SpecColor", Mix(BaseColor, Times(InterpolatingColor, 1.5f), t));
}

void SwitchColorLerp::StopFlashing() {
  flashing_ = false;
  const Ref<ThemeManager> themes = ThemeManager::Instance();
  if (!myMaterial_ || !themes) return;
  const Color still = themes->GetPlatformColor();
  myMaterial_->SetColor("_ColorMain", Times(still, 1 / 1.5f));
  myMaterial_->SetColor("_MidColor", Times(still, 1 / 1.2f));
  myMaterial_->SetColor("_SpecColor", Times(still, 1 / 1.5f));
}

void SwitchColorLerp::SwitchState(ButtonState state) {
  if (state == ButtonState::On) {
    StopFlashing();
  } else {
    flashing_ = true;
  }
}

}  // namespace game
