#include "game/master/ui/GSUIWorldFollow.h"

#include <algorithm>

#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/kits/Orders.h"

namespace game {

int GSUIWorldFollow::LateOrder() const { return LateMove::AfterCamera; }

void GSUIWorldFollow::SetFollowObject(Ref<GameObject> object) {
  _followObject = object;
  Object().SetActive(true);
}

void GSUIWorldFollow::OnLateFrame() {
  if (!_followObject || !_followObject->IsActive()) return Object().SetActive(false);
  PlaceOver(*this, *_followObject);
}

void GSUIWorldFollow::PlaceOver(const Component& element, const GameObject& thing) {
  const Ref<Camera> camera = Camera::Main();
  const Ref<Rect> area = element.Get<Rect>();
  if (!camera || !area) return;
  const Vec3 pixel = camera->ToScreen(thing.Place().Position());
  const Vec2 point = Vec2{pixel.x, pixel.y} * (Canvas::ScreenSize().x / std::max(Device::ScreenSize().x, 1.0f));
  const Vec2 size = area->Size(), pivot = area->GetLayout().pivot;
  area->SetPosition(area->Position() + point - area->ToCanvas({size.x * pivot.x, size.y * pivot.y}));
}

}  // namespace game
