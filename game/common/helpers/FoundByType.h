#pragma once
#include <vector>

#include "engine/scene/GameObject.h"
#include "game/common/Game.h"

namespace game {

// Base class of SingletonMB and BaseSceneManager. Lists managers by their type as soon as they are constructed, so that
// disabled components are also found.
template <class T, class Parent = Component>
class FoundByType : public Parent {
 protected:
  FoundByType() {
    std::erase_if(made_, [](const Ref<FoundByType>& one) { return !one; });
    made_.push_back(this);
  }

  // Returns the managers on active objects in the loaded scenes, enabled ones first.
  static std::vector<Ref<T>> AllActive() {
    std::vector<Ref<T>> all = All<T>();
    for (const Ref<FoundByType>& one : made_) {
      if (one && !one->IsAwake() && one->Object().IsActiveInScene()) all.push_back(static_cast<T*>(one.Get()));
    }
    return all;
  }

  // The manager that Instance() returns until the manager is destroyed. Instance() sets `instance_` when it first
  // finds a manager, and finds only managers on active objects. A manager whose object may be inactive at the first
  // call sets `instance_` itself in OnCreated.
  inline static Ref<T> instance_;

 private:
  inline static std::vector<Ref<FoundByType>> made_;
};

}  // namespace game
