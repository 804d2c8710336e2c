#include "base/Gradient.h"

#include <algorithm>

namespace base {

Gradient::Gradient(std::vector<ColorKey> colors, std::vector<AlphaKey> alphas)
    : colors_(std::move(colors)), alphas_(std::move(alphas)) {
  std::ranges::sort(colors_, {}, &ColorKey::time);
  std::ranges::sort(alphas_, {}, &AlphaKey::time);
}

template <class Key, class Value>
static Value Find(const std::vector<Key>& keys, float time, Value Key::* value, Value otherwise) {
  if (keys.empty()) return otherwise;
  const auto after = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (after == keys.begin()) return keys.front().*value;
  if (after == keys.end()) return keys.back().*value;
  const Key& before = *(after - 1);
  return Mix(before.*value, (*after).*value, (time - before.time) / (after->time - before.time));
}

Color Gradient::At(float time) const {
  return Find(colors_, time, &ColorKey::color, Color::White).WithAlpha(Find(alphas_, time, &AlphaKey::alpha, 1.0f));
}

}  // namespace base
