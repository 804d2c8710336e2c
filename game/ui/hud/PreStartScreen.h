#pragma once
#include <optional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Before a level starts: a switch between the level and the tower without an end. The first touch beside it starts what
// is chosen. It is there only when the configuration has the endless mode.
class PreStartScreen : public SingletonMB<PreStartScreen> {
 public:
  // ---- placed by the author; each may be missing ----
  Ref<Group> canvasGroup;
  Ref<Rect> handle;                           // slides between `handleWay` to the left and to the right
  Ref<Picture> handleImage;                   // shows what is chosen
  Ref<GameObject> normalImage, endlessImage;  // the chosen one is there
  std::string normalHandleIcon, endlessHandleIcon;
  Ref<Label> levelText;
  Ref<Rect> shine;  // sweeps over it
  float handleWay = 100;

  static bool IsOffered();  // for the level that comes: not in missions, bonus and boss levels
  bool IsEndlessSelected() const { return slider_ >= 1; }
  bool IsSliderChanging() const { return sliderTween_.IsPlaying(); }
  void DoSliderAnim();  // the other one
  void Play_OnClick();  // hides the screen, starts the tower and moves the camera to its place

  // The game flow calls them from level to level in the same scene.
  void SuspendForLevelTransition();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();
  static void ResetSession() { firstTime = true; }

 private:
  void OnCreated() override;
  void OnStart() override { UpdateState(); }
  void OnEnabled() override;
  void OnDisabled() override { StopPresentation(); }
  static float ChosenBefore();
  void UpdateState();
  void SetShown(bool shown);
  void ShowChoice(bool endless);
  float Slider() const { return slider_; }
  void SetSlider(float value);
  void DoShineAnim();
  Routine MoveToPlay();
  void StopPresentation();

  inline static bool firstTime = true;
  inline static bool lastEndlessSelectedState = false;  // holds for the next level, not for the next start of the game
  float slider_ = 0;                                    // 1: without an end
  Playback sliderTween_, shineTween_;
  std::optional<Vec2> shineStartPosition_;  // from its first sweep on
  bool transitionSuspended_ = false, playPending_ = false;
};

}  // namespace game
