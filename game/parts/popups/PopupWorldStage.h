#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/View.h"

namespace game {
class BoundPopupView;
struct PopupPresentationState;

// A part of a popup that is in the world: a model with its own camera, or a canvas beside the popup's. While the popup
// is open, this object is at its authored place in the world; otherwise it is inside the popup.
class PopupWorldStage : public Component, public ViewOwner {
 public:
  Pose authoredPose;              // in the world
  bool standaloneCanvas = false;  // ignores `authoredPose`, and keeps its local pose while the popup is open
  bool activateOnOpen = true;

  Ref<BoundPopupView> Owner;  // set while the object is in the world

  bool OpensImmediately() const override;  // the answer of the owner, or of the popup that contains this object

  // Called by BoundPopupView, in this order.
  void Prepare(BoundPopupView& view);
  void SetPresentation(const PopupPresentationState& state);  // sets the object's visibility, input and canvas order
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
    float alpha = 1;  // all members: as authored
    bool interactable = true, staysInteractable = false, blocksTouches = true, enabled = true;
  };
  void TakeGroup();
  void GiveGroupBack();

  std::vector<Part> parts_;  // renderers and cameras
  Ref<Group> group_;         // fades and blocks the whole object: the object's own group, or else one on `container_`
  GroupState formerGroup_;   // former state of the object's own group
  Ref<Transform> formerParent_;
  Pose formerPose_;
  Ref<GameObject> container_;  // parent of this object while the popup is open
};

}  // namespace game
