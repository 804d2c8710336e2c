#pragma once
#include <vector>

#include "engine/scene/GameObject.h"
#include "game/Game.h"

namespace game {

// Shows or hides a part that its author may have left out.
inline void Show(const Ref<GameObject>& part, bool shown) {
  if (part) part->SetActive(shown);
}

// The same for several.
inline void SetActiveAll(const std::vector<Ref<GameObject>>& objects, bool active) {
  for (const Ref<GameObject>& object : objects) Show(object, active);
}

}  // namespace game
