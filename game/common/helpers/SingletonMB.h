#pragma once
#include "base/Log.h"
#include "game/common/helpers/ClassName.h"
#include "game/common/helpers/FoundByType.h"

namespace game {

// Base class of managers that exist once and are found by their type. Scenes contain them; Instance() never creates
// one. Override OnCreated and OnDestroyed as in every component.
template <class T, class Parent = Component>
class SingletonMB : public FoundByType<T, Parent> {
 public:
  // Returns null if no active object of a loaded scene has the manager. Once found, the manager is returned even while
  // it is inactive.
  static Ref<T> Instance() {
    Ref<T>& instance = SingletonMB::instance_;
    if (instance) return instance;
    const std::vector<Ref<T>> active = SingletonMB::AllActive();
    if (active.size() > 1) {
      LogWarning("There is more than one manager of this type in this scene : {}", ClassName<T>());
    }
    return instance = active.empty() ? nullptr : active.front();
  }
  // Activates or deactivates the manager's object. Does nothing if Instance() returns null.
  static void SetActive(bool active) {
    if (const Ref<T> manager = Instance()) manager->Object().SetActive(active);
  }
};

// A manager that is known from its start on, even if it is deactivated before the first call of Instance(). If a
// derived class overrides OnStart, it must call this OnStart first.
template <class T>
class KnownFromStart : public SingletonMB<T> {
 protected:
  void OnStart() override { SingletonMB<T>::Instance(); }
};

}  // namespace game
