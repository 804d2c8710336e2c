#include "game/run/effects/ParticleEffects.h"

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {

void SetActive(Ref<GameObject> effect, bool active) {
  if (!effect || effect->IsActive() == active) return;
  effect->SetActive(active);
  if (active) PlayLoops(*effect);
}

void PlayLoops(const GameObject& effect) {
  for (const Ref<Particles>& particles : effect.FindAllBelow<Particles>()) {
    if (particles->IsAwake() && particles->Style().loops) particles->Play();
  }
}

// Particles::Play also plays all particles below it.
void PlayAll(const GameObject& effect) {
  if (const Ref<Particles> particles = effect.Get<Particles>()) return particles->Play();
  for (const Transform* child : effect.Place().Children()) PlayAll(child->Object());
}

}  // namespace game
