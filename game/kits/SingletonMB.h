#pragma once
#include "base/Log.h"
#include "game/Game.h"
#include "game/kits/ClassName.h"

namespace game {

// A manager that exists once and is found by its type. Scenes contain it; asking for it never makes one.
template <class T, class Parent = Component>
class SingletonMB : public Parent {
 public:
  // None when no loaded scene has an active one. Stays known when it is deactivated later.
  static Ref<T> Instance() {
    static Ref<T> instance;
    if (instance) return instance;
    instance = First<T>();
    if (instance && All<T>().size() > 1) {
      LogWarning("There is more than one manager of this type in this scene : {}", ClassName<T>());
    }
    return instance;
  }
};

}  // namespace game
