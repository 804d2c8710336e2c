#pragma once
#include <functional>
#include <optional>

#include "base/Routine.h"
#include "game/common/Game.h"

namespace game {

// Waits for an object of another scene.
class SceneObjectUtilities {
 public:
  // Calls `getter` every `timeStep` seconds of real time, and ends when it returns an object. After `timeout` seconds,
  // logs an error and ends, too. Without a timeout, waits forever.
  static Routine WaitForInstance(std::function<Ref<GameObject>()> getter, float timeStep,
                                 std::optional<float> timeout = {});
};

}  // namespace game
