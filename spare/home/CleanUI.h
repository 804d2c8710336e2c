#pragma once
#include <vector>

#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Hides other objects shortly after its own object is enabled, and shows them again when it is disabled.
class CleanUI : public Component {
 public:
  float Delay = 0;  // seconds
  std::vector<Ref<GameObject>> ObjectsToHideOnEnable, ObjectsToShowOnDisable;

  void DelayedHide() { Set(ObjectsToHideOnEnable, false); }

 private:
  void OnEnabled() override {
    hiding_ = CallAfter(this, Seconds(Delay), [this] { DelayedHide(); });
  }
  void OnDisabled() override {
    hiding_.Stop();
    Set(ObjectsToShowOnDisable, true);
  }
  static void Set(const std::vector<Ref<GameObject>>& objects, bool active) {
    for (const Ref<GameObject>& object : objects) {
      if (object) object->SetActive(active);
    }
  }
  Playback hiding_;
};

}  // namespace game
