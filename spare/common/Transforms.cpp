/*
 * Changes one coordinate by reading the whole vector, replacing that part and writing the vector
 * back, and destroys the children of a transform either with a delay of 0 or during the call.
 */
#include "spare/common/Transforms.h"

#include <ranges>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Rect.h"
#include "spare/common/Vectors.h"

namespace game {

void SetX(Transform& place, float x) { place.SetPosition(WithX(place.Position(), x)); }
void SetY(Transform& place, float y) { place.SetPosition(WithY(place.Position(), y)); }
void SetZ(Transform& place, float z) { place.SetPosition(WithZ(place.Position(), z)); }
void SetLocalX(Transform& place, float x) { place.SetLocalPosition(WithX(place.LocalPosition(), x)); }
void SetLocalY(Transform& place, float y) { place.SetLocalPosition(WithY(place.LocalPosition(), y)); }
void SetLocalZ(Transform& place, float z) { place.SetLocalPosition(WithZ(place.LocalPosition(), z)); }
void SetAnchoredX(Rect& area, float x) { area.SetPosition(WithX(area.Position(), x)); }
void SetAnchoredY(Rect& area, float y) { area.SetPosition(WithY(area.Position(), y)); }

void SetLocalRotationZ(Transform& place, float degrees) {
  // The stored rotation is split into angles so that x and y can be passed on. The new angle
  // replaces z and is not added to it.
  const Vec3 angles = place.LocalRotation().ToEuler();
  place.SetLocalRotation(Rotation::Euler(angles.x, angles.y, degrees));
}

void DestroyChildren(Transform& place) {
  for (Transform* child : place.Children()) child->Object().DestroyAfter(0);
}
void DestroyChildrenImmediate(Transform& place) {
  // Destroying a child can change the list of children, so the loop below walks its own copy. A
  // Ref tests as false once its object is gone.
  std::vector<Ref<GameObject>> children;
  for (const Transform* child : place.Children()) children.push_back(child->Object());
  for (const Ref<GameObject>& child : children | std::views::reverse) {
    if (child) child->Destroy();  // another child may have destroyed this one
  }
}

}  // namespace game
