#pragma once
#include <functional>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace engine {
class Scene;
}

namespace game {

// Covers the screen until the first one that can be touched is there.
class LoadingScreen : public Component {
 public:
  Ref<Picture> m_fill;
  float m_gameplayPrewarmTimeout = 10;  // seconds

  void FillBar(float amount, float time, std::function<void()> onComplete = nullptr);

 protected:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void OnPreloadingFinished();
  void OnSceneLoaded(Scene& scene);
  void OnReady();
  Routine Settle();
  void Close();

  Playback mTween_;
  double shownSince_ = 0;
  bool isSeen_ = false;
};

}  // namespace game
