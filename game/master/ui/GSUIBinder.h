#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {

// Hands things of the world to whoever shows panels over them: the GSUIWorldHandler. Lies on the bus.
struct GSUIBinder {
  using Objects = std::vector<Ref<GameObject>>;
  using Texts = std::vector<std::string>;  // one for each thing, or none at all
  std::function<void(const Objects&, const Texts&)> OnInitWorldObjects;

  void InitWorldObjects(const Objects& objects, const Texts& texts = {}) const {
    if (OnInitWorldObjects) OnInitWorldObjects(objects, texts);
  }
};

}  // namespace game
