#include "engine/ui/Layouter.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Mask.h"

namespace engine {
using base::Vec2;

static ShapeList& Shapes() {
  static ShapeList& shapes = *new ShapeList;  // elements may go after the end of main
  return shapes;
}

void Layouter::Forget(int number) { Shapes().Forget(number); }

void Layouter::LayOutAbove(Rect& area) {
  const base::Ref<Transform> parent = area.Place().Parent();
  const base::Ref<Rect> outer = parent ? parent->Get<Rect>() : nullptr;
  if (outer) {
    LayOutAbove(*outer);
    area.LayOut(outer->plane_, outer->size_);
  } else {
    area.LayOut({}, Canvas::ScreenSize());
  }
}

void Layouter::LayOutAll() {
  areas_.clear();
  placed_.clear();
  canvases_.clear();
  for (const base::Ref<Canvas>& canvas : All<Canvas>()) {
    const auto above = std::ranges::upper_bound(canvases_, canvas->Order(), {}, &Canvas::Order);
    canvases_.insert(above, canvas.Get());
  }
  Surroundings screen;
  screen.size = Canvas::ScreenSize();
  for (Canvas* canvas : canvases_) {
    canvas->Area();
    Visit(canvas->Place(), screen);
  }
}

void Layouter::Visit(Transform& place, const Surroundings& around) {
  const base::Ref<Rect> found = place.Get<Rect>();
  Surroundings inside = around;
  if (found) {
    Rect& area = *found;
    area.LayOut(around.plane, around.size);
    inside.plane = area.plane_;
    inside.size = area.size_;
    for (Element* element : area.elements_) {
      if (const auto* group = dynamic_cast<Group*>(element)) {
        inside.alpha *= group->Alpha();
        inside.interactable = inside.interactable && group->IsInteractable();
        inside.touchable = inside.touchable && group->BlocksTouches();
      } else if (dynamic_cast<Mask*>(element)) {
        const Vec2 a = area.plane_.origin, b = area.plane_ * area.size_;
        inside.maskFrom = {std::max(inside.maskFrom.x, std::min(a.x, b.x)),
                           std::max(inside.maskFrom.y, std::min(a.y, b.y))};
        inside.maskTo = {std::min(inside.maskTo.x, std::max(a.x, b.x)), std::min(inside.maskTo.y, std::max(a.y, b.y))};
      }
    }
    for (Element* element : area.elements_) {
      Show(*element, area, inside);
      element->Arranges(area.size_);
    }
  }
  for (Transform* child : place.Children()) {
    if (child->Object().IsActive()) Visit(*child, inside);
  }
}

base::Ref<Element> Layouter::DragTakerAbove(const Element& inner) {
  for (base::Ref<Transform> place = inner.Place(); place; place = place->Parent()) {
    const base::Ref<Rect> area = place->Get<Rect>();
    if (!area) continue;
    for (Element* element : area->elements_) {
      if (element->TakesDrags()) return element;
    }
  }
  return nullptr;
}

void Layouter::Show(Element& element, const Rect& area, const Surroundings& inside) {
  const bool takesTouches = inside.touchable && element.TakesTouches();
  const bool paints = element.Paints();
  if (!takesTouches && !paints) return;
  areas_.push_back({element, area.plane_, area.size_, inside.maskFrom, inside.maskTo, inside.alpha, takesTouches,
                    inside.interactable});
  if (!paints || inside.alpha <= 0) return;

  if (element.number_ == 0) {
    static int last = 0;
    element.number_ = ++last;
  }
  if (!element.isPainted_ || element.paintedSize_ != area.size_) {
    element.isPainted_ = true;
    element.paintedSize_ = area.size_;
    element.Paint(Shapes().Begin(element.number_), area.size_);
  }
  placed_.push_back({element.number_, area.plane_, inside.alpha, inside.maskFrom, inside.maskTo});
}

void Layouter::Draw() { Shapes().Draw(placed_.data(), static_cast<int>(placed_.size()), Canvas::ScreenSize()); }

}  // namespace engine
