#pragma once
#include <concepts>
#include <cstdint>
#include <string>

namespace base {
namespace detail {
struct Life {  // one slot for each living object; a reused slot has a new number
  std::uint32_t number = 0;
};
inline constinit Life nobody;
[[noreturn]] void ThrowNone(const char* type);
}  // namespace detail

// Base of everything a Ref can point to. Main thread only.
class Referable {
 public:
  virtual ~Referable() { Expire(); }
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;

  // The name of this object in the log, such as "Tower/Ring 3/Segment".
  virtual std::string LogName() const { return "object"; }

 protected:
  Referable();

  // Makes every Ref to this object null. The destructor calls it, too.
  void Expire();

 private:
  template <class T>
  friend class Ref;
  detail::Life* life_;
};

// A pointer to an object that may be destroyed at any time. It is null from then on. Testing it costs one comparison.
// Keep Refs in members and captures. Use a plain pointer only within the current call.
//
//   Ref<Label> score = panel.FindBelow<Label>();
//   if (score) score->SetText("12");
//
// References and pointers convert to Refs. Using a null Ref throws. The engine logs the exception with the name of the
// object whose callback threw it, and the frame continues.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  template <std::convertible_to<T*> Pointer>
  Ref(Pointer object) {
    if (!object || !object->life_) return;
    object_ = object;
    life_ = object->life_;
    number_ = life_->number;
  }
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(U& object) : Ref(&object) {}
  // Points to an interface that `object` implements.
  Ref(T* interface, const Referable& object) {
    if (!object.life_) return;
    object_ = interface;
    life_ = object.life_;
    number_ = life_->number;
  }
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ref<U>& other) : object_(other.object_), life_(other.life_), number_(other.number_) {}

  explicit operator bool() const { return life_->number == number_; }
  T* Get() const { return *this ? object_ : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!*this) detail::ThrowNone(__PRETTY_FUNCTION__);
    return *object_;
  }
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }

 private:
  template <class U>
  friend class Ref;
  T* object_ = nullptr;
  const detail::Life* life_ = &detail::nobody;
  std::uint32_t number_ = 1;  // not the number of `nobody`, so that this Ref is null
};

}  // namespace base
