#include "game/flow/LoadingScreen.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Picture.h"
#include "game/flow/Preload.h"
#include "game/flow/SceneLoader.h"

namespace game {
constexpr double shortestShow = 0.2;  // or it would only flash
constexpr int settleFrames = 3;       // the first pictures, of it and of what lies behind it, take longer
constexpr float closeSeconds = 0.2f;

void LoadingScreen::OnCreated() {
  shownSince_ = Clock::RealTime();
  Object().KeepBetweenScenes();
  Graphics::HideWorld(true);
  Preload::OnFinishPreloading.Add(this, &LoadingScreen::OnPreloadingFinished);
}

// The game begins again.
void LoadingScreen::OnStart() {
  if (Graphics::IsDissolving()) Graphics::Dissolve(closeSeconds);
}

void LoadingScreen::OnDestroyed() { Graphics::HideWorld(false); }

// The window may open later than the game begins.
void LoadingScreen::OnFrame() {
  if (isSeen_ || Graphics::FrameCounts().drawCalls == 0) return;
  isSeen_ = true;
  shownSince_ = Clock::RealTime();
}

void LoadingScreen::FillBar(float amount, float time, std::function<void()> onComplete) {
  mTween_.Stop();
  if (!m_fill) return;
  amount = std::clamp(amount, 0.0f, 1.0f);
  if (time <= 0) return m_fill->SetFill(amount);
  Sequence fill;
  fill.Then(m_fill->FillTo(amount, time));
  if (onComplete) fill.Call(std::move(onComplete));
  mTween_ = fill.InRealTime().Play(this);
}

// It goes when the way from here is ready: the level scene that is loaded ahead, the first level, or the map.
void LoadingScreen::OnPreloadingFinished() {
  if (SceneLoader::IsInstantGameplayEntryEnabled()) {
    SceneLoader::GameplayPrewarmFinished.Add(this, &LoadingScreen::OnReady);
  } else {
    Scenes::SceneLoaded.Add(this, &LoadingScreen::OnSceneLoaded);
  }
  CallAfter(this, RealSeconds(m_gameplayPrewarmTimeout), [this] { Close(); });
}

void LoadingScreen::OnSceneLoaded(Scene& scene) {
  const bool skipsMap = SceneLoader::WillSkipSagaMapOnStart();
  if (scene.Name() == (skipsMap ? "MainScene" : "NavBar")) OnReady();
}

void LoadingScreen::OnReady() {
  Graphics::HideWorld(false);
  StartRoutine(Settle());
}

Routine LoadingScreen::Settle() {
  for (int frame = 0; frame < settleFrames; ++frame) co_await NextFrame();
  const double left = shownSince_ + shortestShow - Clock::RealTime();
  if (left > 0) co_await RealSeconds(left);
  Close();
}

void LoadingScreen::Close() {
  SceneLoader::GameplayPrewarmFinished.Remove(this, &LoadingScreen::OnReady);
  Scenes::SceneLoaded.Remove(this, &LoadingScreen::OnSceneLoaded);
  Graphics::Dissolve(closeSeconds);
  Object().Destroy();
}

}  // namespace game
