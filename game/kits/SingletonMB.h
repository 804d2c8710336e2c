#pragma once
#include "base/Log.h"
#include "game/kits/ClassName.h"
#include "game/kits/FoundByType.h"

namespace game {

// A manager that exists once and is found by its type. Scenes contain it; Instance() never creates one. Override
// OnCreated and OnDestroyed as in every component.
template <class T, class Parent = Component>
class SingletonMB : public FoundByType<T, Parent> {
 public:
  // Null if no loaded scene has one on an active object. Once found, it is returned even after it was deactivated.
  static Ref<T> Instance() {
    Ref<T>& instance = SingletonMB::instance_;
    if (instance) return instance;
    const std::vector<Ref<T>> active = SingletonMB::AllActive();
    if (active.size() > 1) {
      LogWarning("There is more than one manager of this type in this scene : {}", ClassName<T>());
    }
    return instance = active.empty() ? nullptr : active.front();
  }
  // Activates or deactivates the manager's object, if there is one.
  static void SetActive(bool active) {
    if (const Ref<T> manager = Instance()) manager->Object().SetActive(active);
  }
};

// A manager that is registered when it starts, even if it is deactivated before the first call of Instance(). An
// override of OnStart must call this one first.
template <class T>
class KnownFromStart : public SingletonMB<T> {
 protected:
  void OnStart() override { SingletonMB<T>::Instance(); }
};

}  // namespace game
