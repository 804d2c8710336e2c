#include "engine/ui/Canvas.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Device.h"
#include "engine/ui/Layouter.h"

namespace engine {
constexpr float width = 1080;

base::Vec2 Canvas::ScreenSize() {
  const base::Vec2 pixels = Device::ScreenSize();
  return {width, width * pixels.y / std::max(pixels.x, 1.0f)};
}

void Canvas::SetOrder(std::optional<int> order) {
  if (std::exchange(order_, order) != order) Layouter::Shared().NoteNewTree();
}

void Canvas::SetLeastHeight(float height) {
  leastHeight_ = height;
  Layouter::Shared().NoteChange();
}
float Canvas::Scale() const { return std::min(1.0f, ScreenSize().y / std::max(leastHeight_, 1.0f)); }

void Canvas::WokeUp() {
  Element::WokeUp();
  Layouter::Shared().NoteNewCanvas();
}
void Canvas::FellAsleep() {
  Element::FellAsleep();
  Layouter::Shared().NoteNewCanvas();
}

static Layout SafeLayout(float canvasWidth) {
  const Device::Insets insets = Device::SafeInsets();
  const float unit = canvasWidth / std::max(Device::ScreenSize().x, 1.0f);
  const base::Vec2 from{insets.left * unit, insets.bottom * unit}, to{insets.right * unit, insets.top * unit};
  return {{0, 0}, {1, 1}, {0, 0}, from, base::Vec2() - from - to};
}

Rect& Canvas::SafeArea() const {
  if (!safeArea_) safeArea_ = Area().AddPanel("Safe area", SafeLayout(Area().Size().x));
  return *safeArea_;
}
void Canvas::Arranges(base::Vec2 size) {
  if (safeArea_) safeArea_->SetLayout(SafeLayout(size.x));
}

}  // namespace engine
