#pragma once
#include "base/Maths.h"
#include "engine/tween/Tween.h"

// For classes that offer their own tweens:
//
//   Tween Label::ColorTo(base::Color color, float seconds) {
//     return TweenTo(*this, &Label::Color, &Label::SetColor, color, seconds);
//   }
//
// Get and set may also be functions. The value is a number, Vec2, Vec3, Color or Rotation.
namespace engine {
class Transform;

// What a tween changes while it plays. Each playing tween has its own copy.
class Motion : public base::detail::Pooled {
 public:
  virtual ~Motion() = default;
  virtual std::unique_ptr<Motion> Copy() const = 0;
  virtual const base::Referable* Target() const { return nullptr; }  // null if there is none or it was destroyed
  virtual bool IsGone() const { return false; }                      // true if its target was destroyed

  virtual void Begin(bool relative) = 0;  // starts from the present value
  virtual void Show(float progress) = 0;  // 0: the start value, 1: the end value; some eases go beyond
};

// Like Transform::ScaleTo, with a separate scale for each axis.
Tween StretchTo(Transform& place, base::Vec3 scale, float seconds);

// Lets an object appear: its scale starts at `from`, grows a little beyond 1, and ends at 1.
Tween SpringUp(Transform& place, float seconds, float from = 0);

// Adds a call that runs when the whole tween has ended, after its other calls. The call is skipped if the tween was
// stopped, its target was destroyed, or the tween is part of a sequence.
Tween WithLastCall(const Tween& tween, std::function<void()> action);

// ---- how it works ----

namespace detail {

// Pooled memory for tween descriptions, which are created and freed many times per second.
template <class T>
struct PoolAllocator {
  using value_type = T;
  PoolAllocator() = default;
  template <class U>
  PoolAllocator(const PoolAllocator<U>&) {}
  T* allocate(std::size_t count) { return static_cast<T*>(base::detail::TakeFrame(count * sizeof(T))); }
  void deallocate(T* memory, std::size_t count) { base::detail::GiveFrame(memory, count * sizeof(T)); }
  bool operator==(const PoolAllocator&) const = default;
};

template <class T>
T Plus(const T& value, const T& change, float factor) {
  if constexpr (std::is_arithmetic_v<T>) {
    return static_cast<T>(static_cast<double>(value) + static_cast<double>(change) * factor);
  } else {
    return value + change * factor;
  }
}
inline base::Color Plus(base::Color c, base::Color change, float f) {
  return {c.r + change.r * f, c.g + change.g * f, c.b + change.b * f, c.a + change.a * f};
}
inline base::Rotation Plus(const base::Rotation& rotation, const base::Rotation& change, float factor) {
  return rotation * change.Part(factor);
}

template <class T>
T Difference(const T& to, const T& from) {
  return to - from;
}
inline base::Color Difference(base::Color to, base::Color from) { return Plus(to, from, -1); }
inline base::Rotation Difference(const base::Rotation& to, const base::Rotation& from) { return from.Inverse() * to; }

template <class T>
T Between(const T& from, const T& to, float progress) {
  if (progress == 0) return from;
  if (progress == 1) return to;
  return Plus(from, Difference(to, from), progress);
}

template <class Owner, class T, class Get, class Set>
class PropertyMotion final : public Motion {
 public:
  PropertyMotion(Owner& target, Get get, Set set, T to) : target_(target), get_(get), set_(set), to_(to) {}
  std::unique_ptr<Motion> Copy() const override { return std::make_unique<PropertyMotion>(*this); }
  const base::Referable* Target() const override { return target_.Get(); }
  bool IsGone() const override { return !target_; }

  void Begin(bool relative) override {
    relative_ = relative;
    shown_ = 0;
    from_ = std::invoke(get_, *target_);
  }
  void Show(float progress) override {
    Owner& target = *target_;
    if (relative_) {  // adds only the difference, so that several tweens can change the same value
      std::invoke(set_, target, Plus(std::invoke(get_, target), to_, progress - std::exchange(shown_, progress)));
    } else {
      std::invoke(set_, target, Between(from_, to_, progress));
    }
  }

 private:
  base::Ref<Owner> target_;
  Get get_;
  Set set_;
  T from_{}, to_;
  bool relative_ = false;
  float shown_ = 0;
};

Tween MakeTween(std::shared_ptr<const Motion> motion, float seconds);

}  // namespace detail

template <class Owner, class Get, class Set>
Tween TweenTo(Owner& target, Get get, Set set, std::remove_cvref_t<std::invoke_result_t<Get, Owner&>> to,
              float seconds) {
  using Property = detail::PropertyMotion<Owner, decltype(to), Get, Set>;
  return detail::MakeTween(std::allocate_shared<Property>(detail::PoolAllocator<Property>(), target, get, set, to),
                           seconds);
}

}  // namespace engine
