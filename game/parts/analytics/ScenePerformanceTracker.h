#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// Reports the active scene to the SDK, which measures its performance. Lives as long as the program.
class ScenePerformanceTracker : public Component {
 protected:
  void OnCreated() override;
  void OnQuit() override;

 private:
  void Track(Scene& scene);
  void OnActiveSceneChanged(Scene& previous, Scene& scene);
  void StopTracking();

  std::string trackedSceneName_;
};

}  // namespace game
