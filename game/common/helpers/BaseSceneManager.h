#pragma once
#include "game/common/helpers/FoundByType.h"

namespace game {

// Like SingletonMB, but several loaded scenes may each have their own manager. (To keep only the first, use KeepFirst.)
// Instance() returns the manager that it found first, until this manager is destroyed. Then it looks for another one.
template <class T, class Parent = Component>
class BaseSceneManager : public FoundByType<T, Parent> {
 public:
  static Ref<T> Instance() {
    Ref<T>& instance = BaseSceneManager::instance_;
    if (instance) return instance;
    const std::vector<Ref<T>> active = BaseSceneManager::AllActive();
    return instance = active.empty() ? nullptr : active.front();
  }
};

}  // namespace game
