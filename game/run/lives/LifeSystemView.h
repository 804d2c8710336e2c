#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Shows the lives of a level as hearts. With each hit, one heart disappears. Unless it was the last one, time slows
// down for a moment.
class LifeSystemView : public Component {
 public:
  Ref<Rect> scoreGroup;                // moves to make room for the hearts; may be null
  Ref<Rect> bestScore;                 // moves with scoreGroup
  float scoreGroupPositionOffset = 1;  // how far scoreGroup moves down, in units of the screen's layout
  Ref<Rect> extraLife;                 // moves to the right to make room for the hearts
  float extraLifePositionOffset = 0;   // how far extraLife moves
  Ref<GameObject> groupUI;             // holds the hearts
  std::vector<Ref<Transform>> hearts;
  Ref<Transform> heartBreakFX;  // shown when a heart breaks: swells, then shrinks to nothing
  Ref<Group> hitVignette;       // flashes at the edges of the screen
  float HeartAnimationDuration = 1, HeartAnimationDelay = 1;
  float groupPunch = 0.75f;  // how much the hearts swell with a hit
  Ease easeHeartsUI = Ease::InBack, easeSlowMotion = Ease::OutQuad;

  bool enabled = false;  // true if this level has lives

  void SuspendForLevelTransition();  // also restores the speed of time

 private:
  void OnCreated() override;
  void OnDestroyed() override { SuspendForLevelTransition(); }

  void Initialize();
  void ShowLifeUsed(int left);
  void BreakHeart();
  void StartSlowMotion();

  Playback slowMotion_, heartBreak_;
  // As placed in the scene.
  float scorePlace_ = 0, extraLifePlace_ = 0;
  Vec3 groupScale_ = {1, 1, 1}, heartBreakScale_ = {1, 1, 1};
  std::vector<Vec3> heartScales_;
};

}  // namespace game
