/*
 * Moves its object out of the popup into a container of its own below the popup's topmost
 * ancestor, and puts it back after use. Prepare records the former parent, pose, group and enabled
 * flags; SetPresentation applies the popup's state to the container; Release restores what was
 * recorded. A set container_ means that the object is staged, and without it SetPresentation and
 * Release do nothing.
 */
#include "game/parts/popups/PopupWorldStage.h"

#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/parts/popups/BoundPopupView.h"

namespace game {

static void SetLocal(Transform& place, const Pose& pose) {
  place.SetLocalPosition(pose.position);
  place.SetLocalRotation(pose.rotation);
  place.SetScale(pose.scale);
}

// Records each component's own enabled flag, from which SetPresentation and Release work.
template <class T>
void PopupWorldStage::Remember() {
  for (const Ref<T>& one : Object().FindAllBelow<T>()) parts_.push_back({one, one->IsEnabled()});
}

// Takes control of the group around the whole object. Groups further inside keep their state: they may be fading in.
void PopupWorldStage::TakeGroup() {
  container_->Add<Canvas>();  // groups only work inside a canvas
  group_ = Get<Group>();
  if (!group_) {
    group_ = container_->Add<Group>();
    return;
  }
  // Recorded before the lines below change the group, so that GiveGroupBack can restore it.
  formerGroup_ = {group_->Alpha(), group_->IsInteractable(), group_->StaysInteractable(), group_->BlocksTouches(),
                  group_->IsEnabled()};
  group_->SetEnabled(true);
  group_->SetStaysInteractable(false);
}

void PopupWorldStage::GiveGroupBack() {
  const Ref<Group> group = std::exchange(group_, nullptr);
  if (!group || group != Get<Group>()) return;  // the container's group is destroyed with it
  group->SetAlpha(formerGroup_.alpha);
  group->SetInteractable(formerGroup_.interactable);
  group->SetStaysInteractable(formerGroup_.staysInteractable);
  group->SetBlocksTouches(formerGroup_.blocksTouches);
  group->SetEnabled(formerGroup_.enabled);
}

bool PopupWorldStage::OpensImmediately() const {
  // A staged object hangs below the container, where a search upwards can miss the view; Owner
  // covers that time. Without a view the answer is false.
  const Ref<BoundPopupView> view = Owner ? Owner : FindAbove<BoundPopupView>();
  return view && view->OpensImmediately();
}

void PopupWorldStage::Prepare(BoundPopupView& view) {
  Owner = view;
  // Parent and local pose must be read before SetParent below, as Release returns the object to
  // them.
  formerParent_ = Place().Parent();
  formerPose_ = {Place().LocalPosition(), Place().LocalRotation(), Place().Scale()};
  Object().SetActive(false);
  Remember<Renderer>();
  Remember<Particles>();
  Remember<Trail>();
  Remember<Camera>();

  Ref<Transform> top = view.Place();
  while (top->Parent()) top = top->Parent();
  container_ = top->Object().AddChild("Popup stage");
  TakeGroup();
  Place().SetParent(container_->Place(), Transform::Keep::Local);
  // A standalone canvas keeps the local pose it had in the popup; anything else takes
  // authoredPose.
  if (standaloneCanvas) return;
  Place().SetPosition(authoredPose.position);
  Place().SetRotation(authoredPose.rotation);
  Place().SetScale(authoredPose.scale);
}

void PopupWorldStage::SetPresentation(const PopupPresentationState& state) {
  if (!container_) return;
  for (const Part& part : parts_) {
    // A part that was disabled at Prepare stays so even when visible is true, and a hidden one
    // returns to its own flag.
    if (part.component) part.component->SetEnabled(part.enabled && state.visible);
  }
  for (const Ref<Canvas>& canvas : container_->FindAllBelow<Canvas>()) canvas->SetOrder(state.sortingOrder);
  if (!group_) return;
  group_->SetAlpha(state.visible ? 1.0f : 0.0f);
  group_->SetInteractable(state.interactive);
  group_->SetBlocksTouches(state.blocksTouches);
}

void PopupWorldStage::Release() {
  if (!container_) return;
  Object().SetActive(false);
  // Emptying the list lets the next Prepare start afresh instead of adding the same parts twice.
  for (const Part& part : std::exchange(parts_, {})) {
    if (part.component) part.component->SetEnabled(part.enabled);
  }
  GiveGroupBack();
  Owner = nullptr;
  if (formerParent_) {  // without a former parent, this object is destroyed with the popup
    Place().SetParent(formerParent_, Transform::Keep::Local);
    SetLocal(Place(), formerPose_);
  }
  // Destroyed only after the object has moved back to its former parent, since the container takes
  // its children with it. Clearing container_ keeps OnDestroyed from destroying it again.
  std::exchange(container_, nullptr)->Destroy();
}

// Covers an end without Release: the container is not a child of this object, so it would stay
// behind.
void PopupWorldStage::OnDestroyed() {
  if (container_) container_->Destroy();  // the popup itself may continue to exist
}

}  // namespace game
