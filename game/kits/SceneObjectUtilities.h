#pragma once
#include <functional>
#include <optional>

#include "base/Routine.h"
#include "game/Game.h"

namespace game {

// Waits for an object that another scene brings.
class SceneObjectUtilities {
 public:
  // Asks every `timeStep` seconds of real time. After `timeout` seconds it goes on without the object, with an error in
  // the log; with none it waits for ever.
  static Routine WaitForInstance(std::function<Ref<GameObject>()> getter, float timeStep,
                                 std::optional<float> timeout = {});
};

}  // namespace game
