#include "base/Curve.h"

#include <algorithm>

namespace base {

RECORD_FIELDS(Curve::Key, time, value, slopeIn, slopeOut)
RECORD_FIELDS(Curve, keys)

Curve::Curve(std::vector<Key> from) : keys(std::move(from)) { std::ranges::sort(keys, {}, &Key::time); }

Curve Curve::Linear(float fromTime, float from, float toTime, float to) {
  const float slope = toTime > fromTime ? (to - from) / (toTime - fromTime) : 0;
  return Curve({{fromTime, from, slope, slope}, {toTime, to, slope, slope}});
}
Curve Curve::EaseInOut(float fromTime, float from, float toTime, float to) {
  return Curve({{fromTime, from}, {toTime, to}});
}

float Curve::Length() const { return keys.empty() ? 0 : keys.back().time; }

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  const auto after = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (after == keys.begin()) return keys.front().value;
  if (after == keys.end()) return keys.back().value;
  const Key &a = *(after - 1), &b = *after;
  const float width = b.time - a.time;
  if (width <= 0) return a.value;  // a file may have unsorted keys
  const float t = (time - a.time) / width;
  const float t2 = t * t, t3 = t2 * t;
  return a.value * (2 * t3 - 3 * t2 + 1) + a.slopeOut * width * (t3 - 2 * t2 + t) + b.value * (3 * t2 - 2 * t3) +
         b.slopeIn * width * (t3 - t2);
}

}  // namespace base
