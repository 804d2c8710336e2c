#pragma once
#include "base/Log.h"
#include "game/common/Game.h"
#include "game/common/helpers/ClassName.h"

namespace game {

// Returns the manager, for callers whose scenes always have it. If the manager is missing, the result is null, and the
// log says so once. If a scene may lack the manager, use Instance() of its class, or First<T>().
template <class T>
Ref<T> Expected() {
  static bool isTold = false;
  Ref<T> manager;
  if constexpr (requires { T::Instance(); }) {
    manager = T::Instance();
  } else {
    manager = First<T>();
  }
  if (!manager && !isTold) LogWarning("The loaded scenes have no active {}", ClassName<T>());
  isTold = isTold || !manager;
  return manager;
}

}  // namespace game
