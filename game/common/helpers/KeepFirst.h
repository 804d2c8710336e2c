#pragma once
#include "engine/scene/GameObject.h"
#include "game/common/Game.h"

namespace game {

// For managers that several scenes may contain. Keeps the first manager; returns false and destroys the object of each
// later one.
//
//   if (!KeepFirst(instance_, *this)) return;
template <class T>
bool KeepFirst(Ref<T>& first, T& one) {
  if (first && first.Get() != &one) {
    one.Object().Destroy();
    return false;
  }
  first = one;
  return true;
}

}  // namespace game
