#include "game/run/chestroom/KeyCollectable.h"

#include <utility>

#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "engine/tween/Animator.h"

namespace game {

void KeyCollectable::OnStart() {
  if (particleGlow) particleGlow->Play();
}

void KeyCollectable::OnTriggerEnter(Collider&) {
  if (std::exchange(collected_, true)) return;
  if (particleGlow) particleGlow->Stop();
  if (particleGetKey) particleGetKey->Play();
  if (keyCollider) keyCollider->SetEnabled(false);
  if (anim) anim->Trigger("Collect");
}

void KeyCollectable::OnDisabled() {
  if (particleGetKey) particleGetKey->Clear();
}

}  // namespace game
