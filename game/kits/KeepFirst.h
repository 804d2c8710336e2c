#pragma once
#include "engine/scene/GameObject.h"
#include "game/Game.h"

namespace game {

// For managers that several scenes may bring: keeps the first one; a later one destroys its object.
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
