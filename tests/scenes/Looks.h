#pragma once
#include <gmock/gmock.h>

#include <map>
#include <regex>
#include <string>
#include <vector>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"

namespace scenes {
using namespace engine;
using base::Format;

// Returns the state of each object below `root`, by its path: place, size, colour, text, and whether it can be pressed.
// Inactive objects and their children are left out.
using Looks = std::map<std::string, std::string>;
Looks LooksOf(const GameObject& root);

// Expects both series of looks to be equal. Between them, the object was closed after `leftWithin` seconds.
void ExpectSame(const std::vector<Looks>& first, const std::vector<Looks>& again, double leftWithin);

// Presses each button, without releasing it.
inline void PressEverything(const GameObject& root) {
  for (const base::Ref<Button>& button : root.FindAllBelow<Button>()) {
    if (button->IsAwake()) button->OnPress({});
  }
}

// ---- implementation ----

inline std::string ColorText(base::Color color) {
  return Format("colour {:.2f} {:.2f} {:.2f} {:.2f}", color.r, color.g, color.b, color.a);
}

inline std::string WithoutClocks(const std::string& text) {
  static const std::regex clock("[0-9]+:[0-9:]+");
  return std::regex_replace(text, clock, "0:00");
}

inline std::string LookOf(const GameObject& object) {
  const Transform& place = object.Place();
  const base::Vec3 at = place.LocalPosition(), scale = place.Scale(), turn = place.LocalRotation().ToEuler();
  std::string look =
      Format("at {:.0f} {:.0f} {:.0f}, scale {:.2f} {:.2f}, turned {:.0f}", at.x, at.y, at.z, scale.x, scale.y, turn.z);
  if (const auto area = object.Get<Rect>()) {
    const base::Vec2 from = area->ToCanvas({}), to = area->ToCanvas(area->Size());
    look += Format(", from {:.0f} {:.0f} to {:.0f} {:.0f}", from.x, from.y, to.x, to.y);
  }
  if (const auto group = object.Get<Group>()) {
    look +=
        Format(", alpha {:.2f}, reacts {}, blocks {}", group->Alpha(), group->IsInteractable(), group->BlocksTouches());
  }
  if (const auto label = object.Get<Label>())
    look += ", '" + WithoutClocks(label->Text()) + "' in " + ColorText(label->Color());
  if (const auto picture = object.Get<Picture>()) {
    look += Format(", {}, full {:.2f}, sprite {:.0f}", ColorText(picture->Color()), picture->Fill(),
                   picture->SpriteSize().x);
  }
  if (const auto button = object.Get<Button>()) look += Format(", can be pressed {}", button->IsInteractable());
  if (const auto toggle = object.Get<Toggle>()) look += Format(", on {}", toggle->IsOn());
  if (const auto slider = object.Get<Slider>()) look += Format(", value {:.2f}", slider->Value());
  return look;
}

inline void AddLooks(const GameObject& object, const std::string& path, Looks& looks) {
  if (!object.IsActive() || object.Name() == "Rays") return;  // they never stop turning
  looks[path] = LookOf(object);
  std::map<std::string, int> namesakes;
  for (const Transform* child : object.Place().Children()) {
    const std::string& name = child->Object().Name();
    AddLooks(child->Object(), Format("{}/{} {}", path, name, ++namesakes[name]), looks);
  }
}

inline Looks LooksOf(const GameObject& root) {
  Looks looks;
  AddLooks(root, root.Name(), looks);
  return looks;
}

inline std::vector<std::string> Differences(const Looks& before, const Looks& now) {
  std::vector<std::string> differences;
  for (const auto& [path, look] : before) {
    const auto found = now.find(path);
    if (found == now.end()) differences.push_back(path + " is gone");
    if (found != now.end() && found->second != look) {
      differences.push_back(path + "\n    was " + look + "\n    is  " + found->second);
    }
  }
  for (const auto& [path, look] : now) {
    if (!before.contains(path)) differences.push_back(path + " has come: " + look);
  }
  return differences;
}

inline void ExpectSame(const std::vector<Looks>& first, const std::vector<Looks>& again, double leftWithin) {
  for (std::size_t i = 0; i < first.size(); ++i) {
    EXPECT_THAT(Differences(first[i], again[i]), testing::IsEmpty())
        << "look " << i << " after it was left within " << leftWithin << " s";
  }
}

}  // namespace scenes
