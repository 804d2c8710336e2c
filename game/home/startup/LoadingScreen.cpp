#include "game/home/startup/LoadingScreen.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/home/startup/Preload.h"
#include "game/run/flow/SceneLoader.h"

namespace game {
constexpr double shortestShow = 0.2;  // seconds; less would only flash
constexpr int settleFrames = 3;       // the first frames after loading take longer
constexpr float closeSeconds = 0.2f;

void LoadingScreen::OnEnabled() {
  Ref<Component>& latest = SceneLoader::loadingScreen;
  // Removes the earlier loading screen if the game restarts before it has closed.
  if (latest && latest != this) latest->Object().Destroy();
  latest = this;
  shownSince_ = Clock::RealTime();
  if (!Place().Parent()) Object().KeepBetweenScenes();
  Graphics::HideWorld(true);
  Preload::OnFinishPreloading.Add(this, &LoadingScreen::OnPreloadingFinished);
}

void LoadingScreen::OnStart() {
  if (nonMaskPanel) nonMaskPanel->SetActive(true);
  if (maskPanel) maskPanel->SetActive(false);
  if (Graphics::IsDissolving()) Graphics::Dissolve(closeSeconds);  // the game restarts: the last picture fades
}

void LoadingScreen::OnDisabled() {
  Preload::OnFinishPreloading.Remove(this, &LoadingScreen::OnPreloadingFinished);
  StopWaiting();
  Graphics::HideWorld(false);
}

// Counts from the first drawn frame: the window may open later than the game begins.
void LoadingScreen::OnFrame() {
  if (isSeen_ || Graphics::FrameCounts().drawCalls == 0) return;
  isSeen_ = true;
  shownSince_ = Clock::RealTime();
}

void LoadingScreen::FillBar(float amount, float time, std::function<void()> onComplete) {
  tween_.Stop();
  amount = std::clamp(amount, MIN_FILL, MAX_FILL);
  if (time <= 0) {
    if (fill) fill->SetFill(amount);
    return;
  }
  Sequence steps;
  fill ? steps.Then(fill->FillTo(amount, time)) : steps.Pause(time);
  if (onComplete) steps.Call(std::move(onComplete));
  tween_ = steps.InRealTime().Play(this);
}

// Closes the loading screen when the home screen or the first level is ready. If the scene of the levels is loaded
// behind the home screen, the loading screen waits for it, too.
void LoadingScreen::OnPreloadingFinished() {
  if (SceneLoader::IsInstantGameplayEntryEnabled()) {
    SceneLoader::GameplayPrewarmFinished.Add(this, &LoadingScreen::OnReady);
  } else {
    Scenes::SceneLoaded.Add(this, &LoadingScreen::OnSceneLoaded);
  }
  CallAfter(this, RealSeconds(gameplayPrewarmTimeout), [this] { Close(); });
}

void LoadingScreen::OnSceneLoaded(Scene& scene) {
  const Ref<SceneLoader> flow = Expected<SceneLoader>();
  if (!flow) return;
  const bool skipsMap = SceneLoader::WillSkipSagaMapOnStart();
  if (scene.Name() != (skipsMap ? flow->gamePlayScene : flow->navBarScene)) return;
  StopWaiting();
  StartRoutine(Leave(doMask ? MASK_DELAY : closeDelay, doMask));
}

void LoadingScreen::OnReady() {
  StopWaiting();
  StartRoutine(Leave(0, false));
}

void LoadingScreen::StopWaiting() {
  SceneLoader::GameplayPrewarmFinished.Remove(this, &LoadingScreen::OnReady);
  Scenes::SceneLoaded.Remove(this, &LoadingScreen::OnSceneLoaded);
}

Routine LoadingScreen::Leave(float delay, bool opensMask) {
  Graphics::HideWorld(false);
  const double end = std::max(Clock::RealTime() + delay, shownSince_ + shortestShow);
  for (int frame = 0; frame < settleFrames; ++frame) co_await NextFrame();
  const double left = end - Clock::RealTime();
  if (left > 0) co_await RealSeconds(left);
  if (opensMask) {
    OpenMask();
    co_await RealSeconds(MASK_TIME);
  }
  Close();
}

void LoadingScreen::OpenMask() {
  if (maskPanel) maskPanel->SetActive(true);
  if (nonMaskPanel) nonMaskPanel->SetActive(false);
  if (!mask) return;
  mask->SetScale(0);
  mask->ScaleTo(1, MASK_TIME).InRealTime().Play(this);
}

void LoadingScreen::Close() {
  Graphics::Dissolve(closeSeconds);
  Object().Destroy();
}

}  // namespace game
