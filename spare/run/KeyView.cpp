/*
 * Turns the key a little in each frame and, once collected, plays the particles and hides the
 * model.
 */
#include "spare/run/KeyView.h"

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {

void KeyView::OnFrame() {
  constexpr float degreesPerFrame = 2;
  // The step is per frame, so 60 frames turn the key by 120 degrees.
  Place().SetLocalRotation(Place().LocalRotation() * Rotation::Around(Vec3::Forward, degreesPerFrame));
}

void KeyView::Collect() {
  if (ps) ps->Play();
  if (go) go->SetActive(false);
}

}  // namespace game
