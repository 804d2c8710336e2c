#pragma once
#include <functional>

namespace game {

// A value that `baseValueGetter` returns, unless it is overridden.
template <class T>
class Property {
 public:
  Property(T value = T()) : valueOverride(value) {}

  bool overrideBaseValue = false;
  T valueOverride;
  std::function<T()> baseValueGetter;

  T Value() const { return !overrideBaseValue && baseValueGetter ? baseValueGetter() : valueOverride; }
  operator T() const { return Value(); }
};

using BoolProperty = Property<bool>;
using FloatProperty = Property<float>;

}  // namespace game
