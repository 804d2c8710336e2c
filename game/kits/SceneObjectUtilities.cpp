#include "game/kits/SceneObjectUtilities.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"

namespace game {

Routine SceneObjectUtilities::WaitForInstance(std::function<Ref<GameObject>()> getter, float timeStep,
                                              std::optional<float> timeout) {
  const double end = Clock::RealTime() + timeout.value_or(0);
  while (!getter()) {
    if (timeout && Clock::RealTime() >= end) {
      LogError("Waiting for object instance timed out!");
      co_return;
    }
    co_await RealSeconds(timeStep);
  }
}

}  // namespace game
