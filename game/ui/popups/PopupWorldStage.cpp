#include "game/ui/popups/PopupWorldStage.h"

#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/ui/popups/BoundPopupView.h"

namespace game {

static void SetLocal(Transform& place, const Pose& pose) {
  place.SetLocalPosition(pose.position);
  place.SetLocalRotation(pose.rotation);
  place.SetScale(pose.scale);
}

template <class T>
void PopupWorldStage::Remember() {
  for (const Ref<T>& one : Object().FindAllBelow<T>()) parts_.push_back({one, one->IsEnabled()});
}

void PopupWorldStage::TakeGroup(Canvas& canvas) {
  Ref<Group> group = canvas.Get<Group>();
  const bool isAdded = !group;
  if (isAdded) group = canvas.Object().Add<Group>();
  groups_.push_back(
      {group, group->Alpha(), group->IsInteractable(), group->BlocksTouches(), group->IsEnabled(), isAdded});
  group->SetEnabled(true);
}

bool PopupWorldStage::OpensImmediately() const {
  const Ref<BoundPopupView> view = Owner ? Owner : FindAbove<BoundPopupView>();
  return view && view->OpensImmediately();
}

void PopupWorldStage::Prepare(BoundPopupView& view) {
  Owner = view;
  formerParent_ = Place().Parent();
  formerPose_ = {Place().LocalPosition(), Place().LocalRotation(), Place().Scale()};
  Object().SetActive(false);
  Remember<Renderer>();
  Remember<Particles>();
  Remember<Trail>();
  Remember<Camera>();
  for (const Ref<Canvas>& canvas : Object().FindAllBelow<Canvas>()) TakeGroup(*canvas);

  Ref<Transform> top = view.Place();
  while (top->Parent()) top = top->Parent();
  container_ = top->Object().AddChild("Popup stage");
  Place().SetParent(container_->Place(), Transform::Keep::Local);
  if (standaloneCanvas) return;
  Place().SetPosition(authoredPose.position);
  Place().SetRotation(authoredPose.rotation);
  Place().SetScale(authoredPose.scale);
}

void PopupWorldStage::SetPresentation(const PopupPresentationState& state) {
  if (!container_) return;
  for (const Part& part : parts_) {
    if (part.component) part.component->SetEnabled(part.enabled && state.visible);
  }
  for (const Ref<Canvas>& canvas : Object().FindAllBelow<Canvas>()) canvas->SetOrder(state.sortingOrder);
  for (const GroupState& one : groups_) {
    const Ref<Group>& group = one.group;
    if (!group) continue;
    group->SetAlpha(state.visible ? 1.0f : 0.0f);
    group->SetInteractable(state.interactive);
    group->SetBlocksTouches(state.blocksTouches);
  }
}

void PopupWorldStage::Release() {
  if (!container_) return;
  Object().SetActive(false);
  for (const Part& part : std::exchange(parts_, {})) {
    if (part.component) part.component->SetEnabled(part.enabled);
  }
  for (const auto& [group, alpha, interactable, blocksTouches, enabled, isAdded] : std::exchange(groups_, {})) {
    if (!group) continue;
    group->SetAlpha(alpha);
    group->SetInteractable(interactable);
    group->SetBlocksTouches(blocksTouches);
    group->SetEnabled(enabled);
    if (isAdded) group->Destroy();
  }
  Owner = nullptr;
  if (formerParent_) {  // otherwise it goes with the popup
    Place().SetParent(formerParent_, Transform::Keep::Local);
    SetLocal(Place(), formerPose_);
  }
  std::exchange(container_, nullptr)->Destroy();
}

}  // namespace game
