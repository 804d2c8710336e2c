#include "game/tower/spare/PlayerBlobShadow.h"

#include <algorithm>

#include "engine/physics/Casts.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/config/LookConfigs.h"

namespace game {

void PlayerBlobShadow::OnCreated() {
  if (!Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics()) return Object().Destroy();
  if (_projector) _projector->SetScale(_maxSize);
}

void PlayerBlobShadow::OnLateFrame() {
  if (!_projector) return;
  const Hit below = CastRay(Place().Position(), -Vec3::Up, _maxDistance);
  const float share = below ? std::clamp(below.distance / _maxDistance, 0.0f, 1.0f) : 0;
  _projector->SetScale(below ? _sizeOverDistance.At(share) * _maxSize : _maxSize);
}

}  // namespace game
