#pragma once
#include <functional>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace engine {
class Scene;
}

namespace game {

// Covers the screen until the first usable screen is ready. Place it on the canvas object itself, not on a child: only
// then does it survive the change of scene.
class LoadingScreen : public Component {
 public:
  static constexpr float MIN_FILL = 0, MAX_FILL = 1;
  static constexpr float MASK_TIME = 1, MASK_DELAY = 1.25f, NON_MASK_DELAY = 0.5f;  // seconds

  Ref<Picture> fill;
  float gameplayPrewarmTimeout = 10;  // seconds after Preload has finished; then this screen closes in any case

  // `closeDelay` and `doMask` have no effect if SceneLoader::IsInstantGameplayEntryEnabled(): this screen then closes
  // at SceneLoader::GameplayPrewarmFinished.
  float closeDelay = NON_MASK_DELAY;  // seconds after the home screen or the first level has loaded; not with `doMask`
  // True: at the end, `maskPanel` replaces `nonMaskPanel`, and `mask` grows until the scene behind it is fully visible.
  bool doMask = false;
  Ref<GameObject> nonMaskPanel, maskPanel;
  Ref<Transform> mask;

  // Calls back only if `time` is positive and no other call of FillBar interrupts this one.
  void FillBar(float amount, float time, std::function<void()> onComplete = nullptr);
  const Playback& GetTween() const { return tween_; }

 protected:
  void OnEnabled() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void OnPreloadingFinished();
  void OnSceneLoaded(Scene& scene);
  void OnReady();
  Routine Leave(float delay, bool opensMask);
  void OpenMask();
  void StopWaiting();
  void Close();

  Playback tween_;
  double shownSince_ = 0;
  bool isSeen_ = false;
};

}  // namespace game
