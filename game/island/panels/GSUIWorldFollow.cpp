#include "game/island/panels/GSUIWorldFollow.h"

#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Orders.h"

namespace game {

int GSUIWorldFollow::LateOrder() const { return LateMove::AfterCamera; }

void GSUIWorldFollow::SetFollowObject(Ref<GameObject> object) {
  followObject = object;
  Object().SetActive(true);
}

void GSUIWorldFollow::OnLateFrame() {
  if (!followObject || !followObject->IsActive()) return Object().SetActive(false);
  PlaceOver(*this, *followObject);
}

void GSUIWorldFollow::PlaceOver(const Component& element, const GameObject& thing) {
  const Ref<Camera> camera = Camera::Main();
  const Ref<Rect> area = element.Get<Rect>();
  if (camera && area) area->SetPosition(PositionAt(*area, PointOnCanvas(*camera, thing.Place().Position())));
}

}  // namespace game
