#pragma once
#include <vector>

#include "engine/scene/GameObject.h"
#include "game/Game.h"

namespace game {

// The common base of SingletonMB and BaseSceneManager. Lists each manager by its type from its construction on, so that
// disabled components are found, too.
template <class T, class Parent = Component>
class FoundByType : public Parent {
 protected:
  FoundByType() {
    std::erase_if(made_, [](const Ref<FoundByType>& one) { return !one; });
    made_.push_back(this);
  }

  // All on active objects in the loaded scenes, the awake ones first.
  static std::vector<Ref<T>> AllActive() {
    std::vector<Ref<T>> all = All<T>();
    for (const Ref<FoundByType>& one : made_) {
      if (one && !one->IsAwake() && one->Object().IsActiveInScene()) all.push_back(static_cast<T*>(one.Get()));
    }
    return all;
  }

  // Returned by Instance() as long as it lives. Set it in OnCreated if the manager must be known before the first call.
  inline static Ref<T> instance_;

 private:
  inline static std::vector<Ref<FoundByType>> made_;
};

}  // namespace game
