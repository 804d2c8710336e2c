#pragma once
#include <vector>

#include "base/Record.h"

namespace base {

// A curve through keys, for tuning: a height, speed or size over time. Between two keys it follows their slopes; before
// the first and after the last key it is constant. Can be a field of a record.
class Curve {
 public:
  struct Key {
    float time = 0;
    float value = 0;
    float slopeIn = 0;   // just before the key
    float slopeOut = 0;  // just after the key
    static const Record& Fields();
  };

  Curve() = default;  // 0 everywhere
  Curve(std::vector<Key> keys);
  static Curve Linear(float fromTime = 0, float from = 0, float toTime = 1, float to = 1);
  static Curve EaseInOut(float fromTime = 0, float from = 0, float toTime = 1, float to = 1);

  float At(float time) const;
  float Length() const;  // time of the last key
  const std::vector<Key>& Keys() const { return keys; }

  static const Record& Fields();

 private:
  std::vector<Key> keys;  // sorted by time, unless a file has them in another order
};

}  // namespace base
