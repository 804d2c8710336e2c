#include "tests/scenes/popups/LayoutCheck.h"

#include "engine/platform/Device.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"

namespace scenes {
using namespace engine;
using base::Vec2;

namespace {
struct Box {
  Vec2 from, to;
  explicit Box(const Rect& area) {
    const Vec2 a = area.ToCanvas({}), b = area.ToCanvas(area.Size());
    from = {std::min(a.x, b.x), std::min(a.y, b.y)};
    to = {std::max(a.x, b.x), std::max(a.y, b.y)};
  }
  bool Overlaps(const Box& other) const {
    return from.x < other.to.x && other.from.x < to.x && from.y < other.to.y && other.from.y < to.y;
  }
};

bool FitsScreen(const Box& box) {
  const Device::Insets insets = Device::SafeInsets();
  const float unit = Canvas::ScreenSize().x / Device::ScreenSize().x;
  return box.from.x >= insets.left * unit - 1 && box.from.y >= insets.bottom * unit - 1 &&
         box.to.x <= Canvas::ScreenSize().x - insets.right * unit + 1 &&
         box.to.y <= Canvas::ScreenSize().y - insets.top * unit + 1;
}

bool FitsArea(const Label& label) {
  TextStyle style = label.Style();
  if (style.smallestSize > 0) style.size = std::min(style.size, style.smallestSize);
  const Vec2 text = TextBlock::Measure(label.Text(), style), area = label.Area().Size();
  const float lines = style.wraps ? std::ceil(text.x * 1.1f / area.x) : 1;
  return text.x <= area.x * lines + 1 && text.y * lines <= area.y * 1.25f;
}
}  // namespace

std::vector<std::string> FindLayoutFaults(const GameObject& root) {
  std::vector<std::string> faults;
  for (const auto& label : root.FindAllBelow<Label>()) {
    if (!label->IsAwake() || label->Text().empty()) continue;
    if (!FitsArea(*label)) faults.push_back(label->LogName() + " is too small for '" + label->Text() + "'");
    if (!FitsScreen(Box(label->Area()))) faults.push_back(label->LogName() + " leaves the screen");
  }
  std::vector<base::Ref<Element>> controls;
  for (const auto& button : root.FindAllBelow<Button>()) controls.push_back(button);
  for (const auto& toggle : root.FindAllBelow<Toggle>()) controls.push_back(toggle);
  const auto coversScreen = [](const Element& control) { return control.Area().Size().x > Canvas::ScreenSize().x; };
  std::erase_if(controls, [&](const auto& control) { return !control->IsAwake() || coversScreen(*control); });
  for (std::size_t i = 0; i < controls.size(); ++i) {
    const Box box(controls[i]->Area());
    if (!FitsScreen(box)) faults.push_back(controls[i]->LogName() + " leaves the screen");
    for (std::size_t j = i + 1; j < controls.size(); ++j) {
      if (!box.Overlaps(Box(controls[j]->Area()))) continue;
      faults.push_back(controls[i]->LogName() + " overlaps " + controls[j]->LogName());
    }
  }
  return faults;
}

}  // namespace scenes
