#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/Game.h"
#include "game/flow/PreloadAction.h"

namespace game {
class LoadingScreen;
struct MultiplierFeedbackTuning;
struct PlatformMeshRegistry;

struct LoadingSceneData {
  std::string m_SceneName;
  float m_LoadingTime = 0;  // seconds that it usually takes
};

// Everything between the start of the program and the first screen: saves, configuration, the meshes of the rings, the
// map. The map wakes up when all of it is done.
class Preload : public Component {
 public:
  inline static Event<> OnFinishPreloading;

  LoadingSceneData sagaMapReworkLoadingData = {.m_SceneName = "SagaMap"};
  Ref<LoadingScreen> loadingScreen;
  const PlatformMeshRegistry* platformMeshRegistry = nullptr;       // lives as long as the game
  float platformPreloadFrameBudget = 0.1f;                          // seconds of each frame
  float platformPreloadBlockingFrameBudget = 0.3f;                  // while the blocking actions run
  const MultiplierFeedbackTuning* levelFinishFeelTuning = nullptr;  // says which pieces can break, and into how many
  PreloadActionsConfig preloadActionsConfig;
  std::function<void()> forgetLastPlayer;  // what outlives its scene and belongs to him; the save is loaded
  bool HasForgottenLastPlayer() const { return hasForgotten_; }  // false when that has failed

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

// Stands in the first scene and leads into "Preload".
class LightweightPreloadLoader : public Component {
 public:
  static constexpr const char* PreloadSceneName = "Preload";

 protected:
  void OnStart() override;

 private:
  Routine LoadPreload();
};

}  // namespace game
