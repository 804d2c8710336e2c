#pragma once
#include <utility>
#include <vector>

#include "engine/platform/Device.h"
#include "engine/ui/Rect.h"

namespace engine {
class Canvas;
class Group;

// Converts a point of the canvas to coordinates of the plane. Returns a point far outside if the plane has no area.
base::Vec2 FromCanvas(const Plane& plane, base::Vec2 point);

// Manages all areas of all canvases: sets their places, repaints changed elements, and keeps the order for drawing and
// touches. A frame without changes costs only one check per area. Only this folder uses it.
class Layouter {
 public:
  static Layouter& Shared();

  // The effect of an area on everything inside it.
  struct Inside {
    Plane plane = {};
    base::Vec2 size = {};
    base::Vec2 maskFrom = {-1e9f, -1e9f}, maskTo = {1e9f, 1e9f};
    float alpha = 1;
    bool interactable = true;  // false: see Group::SetInteractable
    bool touchable = true;     // false: see Group::SetBlocksTouches
    bool Contains(base::Vec2 canvasPoint) const;
  };
  struct Item {
    Element* element = nullptr;
    int spot = 0;
    int order = 0;
  };

  void Update();
  void AskForPictures() { shapes_.AskForPictures(placed_.data(), static_cast<int>(placed_.size())); }
  bool HidesWorld() const;
  float HiddenFoot() const;  // height of the strip at the bottom of the screen that hides the world, 0 to 1
  void Draw();
  void DrawAgain() { shapes_.DrawAgain(); }
  bool WasCalm();                                            // see Interface::WasCalm
  const std::vector<Item>& Items() const { return items_; }  // in drawing order
  const Inside& Around(const Item& item) const { return spots_[static_cast<std::size_t>(item.spot)].inside; }

  void NoteChange() { changed_ = true; }                  // call after a change of a size, look or alpha
  void NoteNewTree() { changed_ = treeChanged_ = true; }  // call when areas or elements came, went or changed order
  void NoteNewCanvas() { canvases_.clear(); }             // call when canvases were added or removed
  void NoteHomeless(Element& element) { homeless_.emplace_back(element); }  // the element is awake, but has no area yet
  bool IsOutdated() const { return changed_; }
  void Forget(int element) { shapes_.Forget(element); }

 private:
  // An object on a canvas. Parents come before their children.
  struct Spot {
    Transform* place = nullptr;
    const Transform* parent = nullptr;
    std::size_t index = 0;     // among the parent's children
    std::size_t children = 0;  // number of the parent's children
    int outer = -1;            // index of the spot around it
    Rect* area = nullptr;      // null for objects that only group others
    Group* group = nullptr;
    bool masks = false;
    Inside inside = {};
  };
  void Rebuild();
  void AddSpots(Transform& place, int outer, int order);
  bool HasNewOrder() const;
  bool HasMoved() const;
  void LayOut(Spot& spot);
  void Place(const Item& item);

  std::vector<Spot> spots_;
  std::vector<Item> items_;
  std::vector<ShapeList::Placed> placed_;
  struct Pose {
    int element = 0;
    base::Vec2 middle, corner, right;
    bool IsNear(const Pose& before, float seconds) const;
  };
  std::vector<Pose> poses_, formerPoses_;     // of the placed elements
  std::vector<int> painted_, formerPainted_;  // elements in this frame and the one before
  bool calm_ = true;
  double askedAt_ = 0;  // time of the last WasCalm
  std::vector<base::Ref<Canvas>> canvases_;
  std::vector<base::Ref<Element>> homeless_;
  base::Vec2 screen_;
  Device::Insets insets_;
  ShapeList shapes_;
  bool changed_ = true;
  bool treeChanged_ = true;
};

}  // namespace engine
