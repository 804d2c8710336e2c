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
constexpr double shortestShow = 0.7;  // or it would only flash
constexpr double settleDelay = 0.1;   // for the first pictures behind it
constexpr float closeSeconds = 0.2f;

void LoadingScreen::OnCreated() {
  shownSince = Clock::RealTime();
  Object().KeepBetweenScenes();
  Preload::OnFinishPreloading.Add(this, &LoadingScreen::OnPreloadingFinished);
}

// The game begins again.
void LoadingScreen::OnStart() {
  if (Graphics::IsDissolving()) Graphics::Dissolve(closeSeconds);
}

void LoadingScreen::FillBar(float amount, float time, std::function<void()> onComplete) {
  m_tween.Stop();
  if (!m_fill) return;
  amount = std::clamp(amount, 0.0f, 1.0f);
  if (time <= 0) return m_fill->SetFill(amount);
  Sequence fill;
  fill.Then(m_fill->FillTo(amount, time));
  if (onComplete) fill.Call(std::move(onComplete));
  m_tween = fill.InRealTime().Play(this);
}

// It goes when the way from here is ready: the level scene that is loaded ahead, the first level, or the map.
void LoadingScreen::OnPreloadingFinished() {
  if (SceneLoader::IsInstantGameplayEntryEnabled()) {
    SceneLoader::GameplayPrewarmFinished.Add(this, &LoadingScreen::Close);
  } else {
    Scenes::SceneLoaded.Add(this, &LoadingScreen::OnSceneLoaded);
  }
  CallAfter(this, RealSeconds(m_gameplayPrewarmTimeout), [this] { Close(); });
}

void LoadingScreen::OnSceneLoaded(Scene& scene) {
  const bool skipsMap = SceneLoader::WillSkipSagaMapOnStart();
  if (scene.Name() != (skipsMap ? "MainScene" : "NavBar")) return;
  const double left = shownSince + shortestShow - Clock::RealTime();
  CallAfter(this, RealSeconds(std::max(left, settleDelay)), [this] { Close(); });
}

void LoadingScreen::Close() {
  SceneLoader::GameplayPrewarmFinished.Remove(this, &LoadingScreen::Close);
  Scenes::SceneLoaded.Remove(this, &LoadingScreen::OnSceneLoaded);
  Graphics::Dissolve(closeSeconds);
  Object().Destroy();
}

}  // namespace game
