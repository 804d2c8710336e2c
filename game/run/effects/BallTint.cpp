#include "game/run/effects/BallTint.h"

#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Trail.h"
#include "game/run/ball/mc.h"

namespace game {

void BallTint::OnLateFrame() {
  const Ref<mc> ball = Get<mc>();
  const Ref<Material> material = ball ? ball->GetMCMaterial() : nullptr;
  if (!material) return;
  const Color color = material->Color("_MidColor");
  if (color != shown_ && trail) trail->SetColor(color);
  shown_ = color;
  for (const Ref<Particles>& particles : drops) {
    if (particles->Style().color == color) continue;
    ParticleStyle style = particles->Style();
    style.color = style.endColor = color;
    particles->SetStyle(style);
  }
}

}  // namespace game
