#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {

// Passes objects of the world to GSUIWorldHandler, which shows panels over them. Each GSEvents has one.
struct GSUIBinder {
  using Objects = std::vector<Ref<GameObject>>;
  using Texts = std::vector<std::string>;  // the data for the panel of each object; may be empty
  std::function<void(const Objects&, const Texts&)> OnInitWorldObjects;

  void InitWorldObjects(const Objects& objects, const Texts& texts = {}) const {
    if (OnInitWorldObjects) OnInitWorldObjects(objects, texts);
  }
};

}  // namespace game
