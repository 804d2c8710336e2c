#include "game/home/leagues/ParallaxUI.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"

namespace game {

void ParallaxUI::OnStart() {
  if (setUpChilds) PutInLayers(Place());
}

void ParallaxUI::PutInLayers(Transform& place) {
  zDistance_ -= std::abs(distanceBetweenLayers);
  const Vec3 position = place.Position();
  place.SetPosition({position.x, position.y, zDistance_});
  for (Transform* child : place.Children()) PutInLayers(*child);
}

void ParallaxUI::Rest() {
  rot_ = OriginalRot;
  Place().SetLocalRotation(Rotation::Euler(rot_.x, rot_.y, rot_.z));
}

void ParallaxUI::OnFrame() {
  if (!startMoving_) return;
  const auto limit = static_cast<float>(anglesLimites);
  if (const std::optional<Vec2> rate = engine::Input::RotationRate()) {
    rot_.x = std::clamp(rot_.x - rate->x, -limit, limit);
    rot_.y = std::clamp(rot_.y - rate->y, -limit, limit);
  } else {
    constexpr float most = 50;
    const Vec2 axes = engine::Input::Axes() * (mouseSensibility * most);
    rot_.x = std::clamp(-axes.y, -1.5f * limit, 1.5f * limit);
    rot_.y = std::clamp(axes.x, -1.5f * limit, 1.5f * limit);
  }
  const Rotation now = Place().LocalRotation(), wanted = Rotation::Euler(rot_.x, rot_.y, 0);
  const float share = std::min(3 * Clock::FrameTime(), 1.0f);
  Place().SetLocalRotation(now * (now.Inverse() * wanted).Part(share));
}

}  // namespace game
