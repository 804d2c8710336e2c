#pragma once
#include <vector>

#include "engine/scene/GameObject.h"
#include "game/common/Game.h"

namespace game {

// Activates or deactivates the object. Does nothing if it is null.
inline void Show(const Ref<GameObject>& part, bool shown) {
  if (part) part->SetActive(shown);
}

// The same for several objects.
inline void SetActiveAll(const std::vector<Ref<GameObject>>& objects, bool active) {
  for (const Ref<GameObject>& object : objects) Show(object, active);
}

}  // namespace game
