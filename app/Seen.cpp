#include "app/Seen.h"

#include <stdexcept>

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/States.h"
#include "engine/platform/Window.h"
#include "engine/scene/Scene.h"

namespace app {
using namespace engine;

static std::string PreferenceText(const std::string& key) {
  if (!Preferences::Has(key)) return "none";
  if (Preferences::GetInt(key, 0) == Preferences::GetInt(key, 1)) return std::to_string(Preferences::GetInt(key));
  if (Preferences::GetFloat(key, 0) == Preferences::GetFloat(key, 1)) {
    return base::Format("{}", Preferences::GetFloat(key));
  }
  return Preferences::GetText(key);
}

static std::optional<float> ToNumber(const std::string& text) {
  char* end = nullptr;
  const float number = std::strtof(text.c_str(), &end);
  if (text.empty() || *end != '\0') return std::nullopt;
  return number;
}

// Examples of `wanted`: "12", "Start", "=12", "> 12"
static bool Fits(const std::string& present, const std::string& wanted) {
  const char sign = wanted.empty() ? '=' : wanted[0];
  const bool hasSign = sign == '<' || sign == '>' || sign == '=';
  const std::string value = wanted.substr(std::min(wanted.find_first_not_of(' ', hasSign ? 1 : 0), wanted.size()));
  const std::optional<float> is = ToNumber(present), limit = ToNumber(value);
  if (!is || !limit) return sign != '<' && sign != '>' && present == value;
  return sign == '<' ? *is < *limit : sign == '>' ? *is > *limit : *is == *limit;
}

Thing::Thing(std::string kind, std::string name, std::string value)
    : kind_(std::move(kind)), name_(std::move(name)), wanted_(std::move(value)) {
  if (kind_ != "scene" && kind_ != "ui" && kind_ != "pref" && kind_ != "state") {
    throw std::invalid_argument("'" + kind_ + "' must be scene, ui, pref or state");
  }
}

bool Thing::Holds() const {
  if (kind_ == "ui") return FindSeen(name_).has_value();
  if (kind_ != "scene") return Fits(Present(), wanted_);
  return std::ranges::any_of(Scenes::Loaded(), [this](const Scene* scene) { return scene->Name() == name_; });
}

std::string Thing::Present() const {
  if (kind_ == "scene") return SceneNames();
  if (kind_ == "ui") return FindSeen(name_) ? "visible" : "not visible";
  return kind_ == "pref" ? PreferenceText(name_) : States::Value(name_);
}

std::optional<Interface::Seen> FindSeen(const std::string& name) {
  std::optional<Interface::Seen> found;
  for (const Interface::Seen& seen : Interface::WhatIsSeen()) {
    if (seen.name != name && seen.text != name) continue;
    if (seen.takesTaps) return seen;
    if (!found) found = seen;
  }
  return found;
}

base::Vec2 MiddleOf(const Interface::Seen& seen) {
  const base::Vec2 middle = (seen.from + seen.to) * 0.5f, screen = Window::Size();
  return {middle.x / screen.x, middle.y / screen.y};
}

std::string SceneNames() {
  std::string names;
  for (const Scene* scene : Scenes::Loaded()) names += (names.empty() ? "" : ", ") + scene->Name();
  return names.empty() ? "none" : names;
}

std::string DescribeInterface() {
  const base::Vec2 screen = Window::Size();
  std::string lines;
  for (const Interface::Seen& seen : Interface::WhatIsSeen()) {
    lines += base::Format("  {:28} {:28} {:.2f} {:.2f} to {:.2f} {:.2f}{}\n", seen.name, "\"" + seen.text + "\"",
                          seen.from.x / screen.x, seen.from.y / screen.y, seen.to.x / screen.x, seen.to.y / screen.y,
                          seen.takesTaps ? "  takes taps" : "");
  }
  return lines.empty() ? "  nothing\n" : lines;
}

}  // namespace app
