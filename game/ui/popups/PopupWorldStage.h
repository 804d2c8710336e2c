#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/View.h"

namespace engine {
class Canvas;
}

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
  template <class T>
  void Remember();

  struct Part {
    Ref<Component> component;
    bool enabled;  // as authored
  };
  struct GroupState {
    Ref<Group> group;
    float alpha;  // as authored, like the other three
    bool interactable, blocksTouches, enabled;
    bool isAdded;  // its author has none
  };
  void TakeGroup(Canvas& canvas);

  std::vector<Part> parts_;  // that are seen, or see
  std::vector<GroupState> groups_;
  Ref<Transform> formerParent_;
  Pose formerPose_;
  Ref<GameObject> container_;
};

}  // namespace game
