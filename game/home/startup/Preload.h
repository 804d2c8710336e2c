#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/home/startup/PreloadAction.h"

namespace game {
class LoadingScreen;
struct MultiplierFeedbackTuning;
struct PlatformMeshRegistry;

struct LoadingSceneData {
  std::string m_SceneName;
  float m_LoadingTime = 0;  // usual duration in seconds; unused
};

// Does all work between the start of the program and the first screen: saves, configuration, the meshes of the rings,
// the map. Activates the map when everything is done.
class Preload : public Component {
 public:
  inline static Event<> OnFinishPreloading;

  LoadingSceneData sagaMapReworkLoadingData = {.m_SceneName = "SagaMap"};
  Ref<LoadingScreen> loadingScreen;
  const PlatformMeshRegistry* platformMeshRegistry = nullptr;  // lives as long as the game
  float platformPreloadFrameBudget = 0.1f;                     // seconds of each frame for creating meshes
  float platformPreloadBlockingFrameBudget = 0.3f;             // the same until the actions of the stage Blocking end
  // Breakable pieces, and the number of parts into which each piece breaks.
  const MultiplierFeedbackTuning* levelFinishFeelTuning = nullptr;
  PreloadActionsConfig preloadActionsConfig;
  // Clears data of the previous player that outlives its scene. Called after the save is loaded.
  std::function<void()> forgetLastPlayer;
  bool HasForgottenLastPlayer() const { return hasForgotten_; }  // false if `forgetLastPlayer` has failed

  const LoadingSceneData& GetSagaMapLoadingData() const { return sagaMapReworkLoadingData; }

 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  Routine Run();
  Routine PreloadPlatformMeshes();
  Routine CutBreakChunks();
  std::vector<RoutineHandle> StartActions(PreloadActionStage stage);

  bool blockingStageComplete_ = false;
  bool hasForgotten_ = false;
};

// Place it in the first scene. Loads "Preload".
class LightweightPreloadLoader : public Component {
 public:
  static constexpr const char* PreloadSceneName = "Preload";

 protected:
  void OnStart() override;

 private:
  Routine LoadPreload();
};

}  // namespace game
