#include "game/common/helpers/SceneObjectUtilities.h"

#include "base/Log.h"
#include "engine/platform/ForegroundSeconds.h"

namespace game {

Routine SceneObjectUtilities::WaitForInstance(std::function<Ref<GameObject>()> getter, float timeStep,
                                              std::optional<float> timeout) {
  const double end = Clock::ForegroundTime() + timeout.value_or(0);
  while (!getter()) {
    if (timeout && Clock::ForegroundTime() >= end) {
      LogError("Waiting for object instance timed out!");
      co_return;
    }
    co_await ForegroundSeconds(timeStep);
  }
}

}  // namespace game
