#pragma once
#include <vector>

#include "base/Record.h"

namespace base {

// A line through keys, for tuning: how high, how fast, how big at which time. Between two keys it leaves and arrives
// with their slopes; before the first and after the last one it is level. Can be a field of a record.
class Curve {
 public:
  struct Key {
    float time = 0;
    float value = 0;
    float slopeIn = 0;   // on the way to the key
    float slopeOut = 0;  // on the way on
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
  std::vector<Key> keys;  // by their time
};

}  // namespace base
