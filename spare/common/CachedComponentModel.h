#pragma once
#include "engine/scene/GameObject.h"
#include "game/common/Game.h"

namespace game {

// Remembers a component of an object while the component exists. Initialize searches the object only if no component is
// remembered.
template <class T>
class CachedComponentModel {
 public:
  // Returns null if the object has no T, unless `addIfNotFound` is true.
  Ref<T> Initialize(GameObject& object, bool addIfNotFound) {
    if (!cachedComponent_) cachedComponent_ = object.Get<T>();
    if (!cachedComponent_ && addIfNotFound) cachedComponent_ = object.Add<T>();
    return cachedComponent_;
  }
  Ref<T> Initialize(Component& component, bool addIfNotFound) { return Initialize(component.Object(), addIfNotFound); }
  Ref<T> Value() const { return cachedComponent_; }

 private:
  Ref<T> cachedComponent_;
};

}  // namespace game
