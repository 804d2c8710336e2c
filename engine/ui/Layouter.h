#pragma once
#include <vector>

#include "engine/ui/Rect.h"

namespace engine {
class Canvas;
class Group;

// Walks all canvases once a frame: gives every area its place, has changed elements painted again, and notes what can
// be drawn and touched. Only Interface uses it.
class Layouter {
 public:
  // What can be touched or seen, in drawing order.
  struct Area {
    base::Ref<Element> element;
    Plane plane;
    base::Vec2 size;
    base::Vec2 maskFrom, maskTo;
    float alpha = 1;
    bool takesTouches = false;
    bool interactable = true;
  };

  void LayOutAll();
  void Draw();
  const std::vector<Area>& Areas() const { return areas_; }

  static void LayOutAbove(Rect& area);  // one area and those that it lies in, at once
  static void Forget(int number);
  static base::Ref<Element> DragTakerAbove(const Element& inner);  // or itself; none when nobody takes drags

 private:
  struct Surroundings {
    Plane plane;
    base::Vec2 size;
    base::Vec2 maskFrom = {-1e9f, -1e9f}, maskTo = {1e9f, 1e9f};
    float alpha = 1;
    bool interactable = true;
    bool touchable = true;
  };
  void Visit(Transform& place, const Surroundings& around);
  void Show(Element& element, const Rect& area, const Surroundings& inside);

  std::vector<Canvas*> canvases_;  // of this frame
  std::vector<Area> areas_;
  std::vector<ShapeList::Placed> placed_;
};

}  // namespace engine
