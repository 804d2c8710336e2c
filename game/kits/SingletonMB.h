#pragma once
#include "base/Log.h"
#include "game/kits/ClassName.h"
#include "game/kits/FoundByType.h"

namespace game {

// A manager that exists once and is found by its type. Scenes contain it; asking for it never makes one. What it does
// when it comes and goes is in OnCreated and OnDestroyed, as in every component.
template <class T, class Parent = Component>
class SingletonMB : public FoundByType<T, Parent> {
 public:
  // None when no loaded scene has one on an active object. Stays known when that is deactivated later.
  static Ref<T> Instance() {
    Ref<T>& instance = SingletonMB::instance_;
    if (instance) return instance;
    const std::vector<Ref<T>> active = SingletonMB::AllActive();
    if (active.size() > 1) {
      LogWarning("There is more than one manager of this type in this scene : {}", ClassName<T>());
    }
    return instance = active.empty() ? nullptr : active.front();
  }
  // Switches the object of the manager, if there is one.
  static void SetActive(bool active) {
    if (const Ref<T> manager = Instance()) manager->Object().SetActive(active);
  }
};

// One that is known as soon as it has started, also when nobody asks for it before it is deactivated. An OnStart of its
// own calls this one first.
template <class T>
class KnownFromStart : public SingletonMB<T> {
 protected:
  void OnStart() override { SingletonMB<T>::Instance(); }
};

}  // namespace game
