#include "game/run/tower/ClassicBackgroundParticles.h"

#include "engine/render/Particles.h"
#include "game/common/config/LookConfigs.h"

namespace game {

void ClassicBackgroundParticles::OnStart() {
  const ImprovedGraphicsConfig& config = Config<ImprovedGraphicsConfig>();
  const Ref<Particles> particles = Get<Particles>();
  if (!particles || !config.UseClassicBgParticles()) return;
  ParticleStyle style = particles->Style();
  style.color.a = config.BgParticleAlpha;
  for (Color& color : style.colors) color.a = config.BgParticleAlpha;
  style.rate = config.BgParticleRate;
  particles->SetStyle(std::move(style));
}

}  // namespace game
