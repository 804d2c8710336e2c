/*
 * Casts a ray down from this object late in each frame and lets the hit decide the place, size and
 * visibility of the projector.
 */
#include "spare/run/PlayerBlobShadow.h"

#include <algorithm>

#include "engine/physics/Casts.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/LookConfigs.h"

namespace game {

void PlayerBlobShadow::OnCreated() {
  if (!Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics()) return Object().Destroy();
  if (projector) projector->SetScale(maxSize);
}

void PlayerBlobShadow::OnLateFrame() {
  if (!projector) return;
  const Hit below = CastRay(Place().Position(), -Vec3::Up, maxDistance);
  // A hit at 1.5 with maxDistance 3 gives 0.5, and the default curve then halves maxSize.
  const float share = below ? std::clamp(below.distance / maxDistance, 0.0f, 1.0f) : 0;
  projector->SetScale(below ? sizeOverDistance.At(share) * maxSize : maxSize);
  // Without a hit the projector stays where it was, since its renderer is switched off below.
  if (below) projector->SetPosition(below.point);
  if (const Ref<Renderer> picture = projector->FindBelow<Renderer>()) picture->SetEnabled(static_cast<bool>(below));
}

}  // namespace game
