#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/platform/Device.h"

namespace engine {
constexpr float width = 1080;

base::Vec2 Canvas::ScreenSize() {
  const base::Vec2 pixels = Device::ScreenSize();
  return {width, width * pixels.y / std::max(pixels.x, 1.0f)};
}

Rect& Canvas::SafeArea() const {
  if (!safeArea_) safeArea_ = Area().AddPanel("Safe area", Layout::Fill());
  return *safeArea_;
}

void Canvas::Arranges(base::Vec2) {
  if (!safeArea_) return;
  const Device::Insets insets = Device::SafeInsets();
  const float unit = width / std::max(Device::ScreenSize().x, 1.0f);
  const base::Vec2 from{insets.left * unit, insets.bottom * unit}, to{insets.right * unit, insets.top * unit};
  safeArea_->SetLayout({{0, 0}, {1, 1}, {0, 0}, from, base::Vec2() - from - to});
}

}  // namespace engine
