#pragma once
#include <vector>

#include "engine/scene/GameObject.h"
#include "game/Game.h"

namespace game {

// What SingletonMB and BaseSceneManager share. Each manager is in a list of its type from its making on, so that one
// whose author left its component switched off is found, too.
template <class T, class Parent = Component>
class FoundByType : public Parent {
 protected:
  FoundByType() {
    std::erase_if(made_, [](const Ref<FoundByType>& one) { return !one; });
    made_.push_back(this);
  }

  // All whose objects are active in the loaded scenes, the awake ones first.
  static std::vector<Ref<T>> AllActive() {
    std::vector<Ref<T>> all = All<T>();
    for (const Ref<FoundByType>& one : made_) {
      if (one && !one->IsAwake() && one->Object().IsActiveInScene()) all.push_back(static_cast<T*>(one.Get()));
    }
    return all;
  }

  // The one that Instance() gives as long as it lives. A manager that has to be known before anybody asks for it sets
  // it in its OnCreated.
  inline static Ref<T> instance_;

 private:
  inline static std::vector<Ref<FoundByType>> made_;
};

}  // namespace game
