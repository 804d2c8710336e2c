/*
 * Runs the start of the game as routines that share the frames. Run starts the mesh work and the
 * map load, works through the actions by stage, and releases the map only after all of them have
 * ended. The mesh work and Run meet in `blockingStageComplete_`, which Run sets after the last
 * blocking action: it switches the mesh work to its other frame budget and lets the cutting of
 * break chunks begin. A separate small loader replaces its own scene with the scene "Preload".
 */
#include "game/home/startup/Preload.h"

#include <algorithm>
#include <chrono>

#include "base/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/startup/LoadingScreen.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformMeshRegistry.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/finish/BreakChunkCache.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/finish/MultiplierFeedbackTuning.h"
#include "game/save/CurrencyManager.h"
#include "game/save/SaveData.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/islandandcountries/Estate.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"

namespace game {

// Logs a summary for support. The player's mails to support contain the same id.
static void TellWhoPlays() {
  // The stored level counts from zero: a stored 4 is logged as level 5.
  LogInfo("Player {}: at level {}, {} coins, {} gems; version {}, {}", sdk::AnalyticsUserIdHelper::GetUserId(),
          Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) + 1, CurrencyManager::GetCurrency(),
          CurrencyManager::GetGem(), Device::AppVersion(), Device::SystemName());
}

void Preload::OnCreated() {
  PendingLocalReset::ApplyIfPending();  // does something only if the game restarts within the program
  SaveData::EnsureLoaded();
  Estate::Settle();
  if (forgetLastPlayer) forgetLastPlayer();
  hasForgotten_ = true;
  TellWhoPlays();
  LevelChoice::GiveUpIfHard();  // the player closed the game when it offered to go on
}
void Preload::OnStart() { StartRoutine(Run()); }

// Runs the action as a routine of its own, so that an exception, even in its first step, does not end the start.
static Routine ByItself(PreloadAction* action) { co_await action->Execute(); }

std::vector<RoutineHandle> Preload::StartActions(PreloadActionStage stage) {
  std::vector<RoutineHandle> running;
  for (const auto& action : preloadActionsConfig.actions) {
    if (action->Stage() == stage) running.push_back(StartRoutine(ByItself(action.get())));
  }
  return running;
}

Routine Preload::Run() {
  // PopupBootstrap::OnSceneLoaded resumes them when a loaded scene is the only one.
  if (const auto popups = Expected<PopupManager>()) popups->Suspend();  // popups wait until the map is shown
  if (loadingScreen) loadingScreen->FillBar(1, 0);
  const RoutineHandle meshes = StartRoutine(PreloadPlatformMeshes());
  SceneLoad map = Scenes::Load(sagaMapReworkLoadingData.m_SceneName);
  // Held until Release below, so that the map can load during the other work without replacing
  // this scene in the middle of it.
  map.Hold();

  std::vector<RoutineHandle> others = StartActions(PreloadActionStage::ParallelWithBlocking);
  for (const auto& action : preloadActionsConfig.actions) {
    if (action->Stage() != PreloadActionStage::Blocking) continue;
    co_await StartRoutine(ByItself(action.get())).Ended();
  }
  // Must be set before the wait for `meshes`: that routine ends with CutBreakChunks, which may
  // wait for this flag, so in the reverse order both could wait forever.
  blockingStageComplete_ = true;
  for (const RoutineHandle& hidden : StartActions(PreloadActionStage::HiddenPreloadParallel)) others.push_back(hidden);

  co_await meshes.Ended();
  // These all run already, so waiting for them in turn takes only as long as the slowest.
  for (const RoutineHandle& other : others) co_await other.Ended();
  map.Release();
  Analytics::AppStartEvent();
  OnFinishPreloading.Raise();
}

Routine Preload::PreloadPlatformMeshes() {
  using Clock = std::chrono::steady_clock;
  if (!platformMeshRegistry) co_return;
  int made = 0;
  Clock::time_point begin = Clock::now();
  for (const PlatformMeshRegistry::MeshData& entry : platformMeshRegistry->PlatformMeshes) {
    PlatformMesh::CachedMeshes known;
    if (!entry.shape || PlatformMesh::TryGetCachedMeshesForAngle(*entry.shape, entry.angle, known)) continue;
    PlatformMesh::Prepare(*entry.shape, entry.angle);
    ++made;
    const float budget = blockingStageComplete_ ? platformPreloadFrameBudget : platformPreloadBlockingFrameBudget;
    // The time is checked only after a mesh is made, so a frame can exceed its budget by part of
    // one mesh. With a budget of 0.1 and meshes of 0.04 seconds, the work goes on at 0.04 and 0.08
    // and pauses at 0.12.
    if (std::chrono::duration<float>(Clock::now() - begin).count() < budget) continue;
    co_await NextFrame();
    begin = Clock::now();
  }
  LogInfo("Preloaded {} platform meshes.", made);
  co_await CutBreakChunks();
}

// Prepares the meshes ahead, so that the first platform that breaks at the end of a level does not delay a frame.
Routine Preload::CutBreakChunks() {
  using Clock = std::chrono::steady_clock;
  if (!levelFinishFeelTuning || levelFinishFeelTuning->breakableShapes.empty()) co_return;
  const std::vector<const PlatformShape*>& breakable = levelFinishFeelTuning->breakableShapes;
  // LevelFinishFeelEvents::Enabled() is asked only after the blocking actions, which can include
  // the wait for the remote configuration.
  co_await Until([this] { return blockingStageComplete_; });
  if (!LevelFinishFeelEvents::Enabled()) co_return;
  int cut = 0;
  Clock::time_point begin = Clock::now();
  for (const PlatformMeshRegistry::MeshData& entry : platformMeshRegistry->PlatformMeshes) {
    PlatformMesh::CachedMeshes known;
    if (std::ranges::find(breakable, entry.shape) == breakable.end()) continue;
    if (!PlatformMesh::TryGetCachedMeshesForAngle(*entry.shape, entry.angle, known)) continue;
    Routine work = BreakChunkCache::Precut(known.visual, {}, Vec3::Up, levelFinishFeelTuning->slicesPerPiece);
    // Stepped by hand instead of awaited, so that many steps fit into one frame. `begin` carries
    // over from one mesh to the next, so small meshes share a budget.
    while (work.Step()) {
      if (std::chrono::duration<float>(Clock::now() - begin).count() < platformPreloadFrameBudget) continue;
      co_await NextFrame();
      begin = Clock::now();
    }
    ++cut;
  }
  LogInfo("Pre-cut break chunks for {} platform meshes in the preload.", cut);
}

void LightweightPreloadLoader::OnStart() { StartRoutine(LoadPreload()); }

Routine LightweightPreloadLoader::LoadPreload() {
  co_await NextFrame();
  const SceneLoad load = Scenes::LoadBeside(PreloadSceneName);
  co_await load.Ended();
  if (!load.Result()) co_return;
  Scenes::SetActive(*load.Result());
  // Comes last, because this component belongs to the scene that is unloaded. If the load gives no
  // result, the routine has returned above and that scene stays.
  Scenes::Unload(Object().HomeScene());
}

}  // namespace game
