#include "engine/ui/Stack.h"

#include "engine/scene/Transform.h"

namespace engine {

float Stack::Length() const {
  const bool down = direction == Direction::Down;
  float length = 2 * margin;
  int count = 0;
  for (Transform* child : Place().Children()) {
    const base::Ref<Rect> area = child->Object().IsActive() ? child->Get<Rect>() : nullptr;
    if (!area) continue;
    length += (down ? area->GetLayout().size.y : area->GetLayout().size.x) + (count++ > 0 ? gap : 0);
  }
  return length;
}

void Stack::Arranges(base::Vec2 size) {
  const bool down = direction == Direction::Down;
  float at = margin + (centered ? ((down ? size.y : size.x) - Length()) / 2 : 0);
  for (Transform* child : Place().Children()) {
    const base::Ref<Rect> area = child->Object().IsActive() ? child->Get<Rect>() : nullptr;
    if (!area) continue;
    const base::Vec2 own = area->GetLayout().size;
    const base::Vec2 corner = down ? base::Vec2{0.5f, 1} : base::Vec2{0, 0.5f};
    const base::Vec2 pivot{0.5f, 0.5f};  // so that it scales around its centre
    const base::Vec2 middle = down ? base::Vec2{0, -at - own.y / 2} : base::Vec2{at + own.x / 2, 0};
    area->SetLayout({corner, corner, pivot, middle, own});
    at += (down ? own.y : own.x) + gap;
  }
}

}  // namespace engine
