#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/View.h"

namespace game {
class BoundPopupView;
struct PopupPresentationState;

// A part of a popup that stands in the world: a model with a camera of its own, or a canvas beside the popup's. While
// the popup is there, it stands where its author placed it; otherwise it lies in the popup's template.
class PopupWorldStage : public Component, public ViewOwner {
 public:
  Pose authoredPose;              // in the world
  bool standaloneCanvas = false;  // keeps the place that it has in the template
  bool activateOnOpen = true;

  Ref<BoundPopupView> Owner;  // while it stands in the world

  bool OpensImmediately() const override;  // as its owner, or the popup that it lies in

  // For BoundPopupView, in this order.
  void Prepare(BoundPopupView& view);
  void SetPresentation(const PopupPresentationState& state);  // as the popup's layer
  void Release();

 private:
  void OnDestroyed() override;
  template <class T>
  void Remember();

  struct Part {
    Ref<Component> component;
    bool enabled;  // as authored
  };
  struct GroupState {
    float alpha = 1;  // as authored, like the others
    bool interactable = true, staysInteractable = false, blocksTouches = true, enabled = true;
  };
  void TakeGroup();
  void GiveGroupBack();

  std::vector<Part> parts_;  // that are seen, or see
  Ref<Group> group_;         // around all of it: its own, or else that of the container
  GroupState formerGroup_;   // of its own
  Ref<Transform> formerParent_;
  Pose formerPose_;
  Ref<GameObject> container_;
};

}  // namespace game
