#include "game/parts/analytics/ScenePerformanceTracker.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/helpers/KeepFirst.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using sdk::MorvikTevla;

void ScenePerformanceTracker::OnCreated() {
  static Ref<ScenePerformanceTracker> _instance;
  if (!KeepFirst(_instance, *this)) return;
  Object().KeepBetweenScenes();
  Scenes::ActiveChanged.Add(this, &ScenePerformanceTracker::OnActiveSceneChanged);
  Track(Scenes::Active());
}

void ScenePerformanceTracker::OnQuit() {
  // Unsubscribes first, since the scenes close one after another.
  Scenes::ActiveChanged.Remove(this, &ScenePerformanceTracker::OnActiveSceneChanged);
  StopTracking();
}

void ScenePerformanceTracker::OnActiveSceneChanged(Scene&, Scene& scene) { Track(scene); }

void ScenePerformanceTracker::Track(Scene& scene) {
  const std::string& name = scene.Name();
  const bool isLoaded = std::ranges::count(Scenes::Loaded(), &scene) > 0;  // false while no scene is loaded
  if (!isLoaded || name.empty() || name == trackedSceneName_) return;
  if (name == "Startup" || name == "Preload") return StopTracking();
  trackedSceneName_ = name;
  MorvikTevla::StartTrackScenePerformance(name);
}

void ScenePerformanceTracker::StopTracking() {
  if (trackedSceneName_.empty()) return;
  MorvikTevla::StopTrackScenePerformance();
  trackedSceneName_.clear();
}

}  // namespace game
