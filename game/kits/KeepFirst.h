#pragma once
#include "engine/scene/GameObject.h"
#include "game/Game.h"

namespace game {

// For managers that scenes may bring more than once: the first one stays known, a later one destroys its object.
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
