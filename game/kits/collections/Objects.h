#pragma once
#include <vector>

#include "engine/scene/GameObject.h"
#include "game/Game.h"

namespace game {

// Shows or hides all that are there.
inline void SetActiveAll(const std::vector<Ref<GameObject>>& objects, bool active) {
  for (const Ref<GameObject>& object : objects) {
    if (object) object->SetActive(active);
  }
}

}  // namespace game
