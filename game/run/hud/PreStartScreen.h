#pragma once
#include <optional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Shown before a level starts: a switch between the level and the endless tower. The first touch beside the switch
// starts the chosen one. Only shown if the configuration has the endless mode.
class PreStartScreen : public SingletonMB<PreStartScreen> {
 public:
  // ---- placed in the scene; each may be null ----
  Ref<Group> canvasGroup;
  Ref<Rect> handle;                           // slides from -`handleWay` to `handleWay`
  Ref<Picture> handleImage;                   // shows the choice
  Ref<GameObject> normalImage, endlessImage;  // only the chosen one is active
  std::string normalHandleIcon, endlessHandleIcon;
  Ref<Label> levelText;
  Ref<Rect> shine;  // sweeps over the switch
  float handleWay = 100;

  static bool IsOffered();  // false for missions, bonus levels and boss levels
  bool IsEndlessSelected() const { return slider_ >= 1; }
  bool IsSliderChanging() const { return sliderTween_.IsPlaying(); }
  void DoSliderAnim();  // switches to the other choice
  void Play_OnClick();  // hides the screen, starts the tower and moves the camera to its place

  // Called by the game flow between levels of the same scene.
  void SuspendForLevelTransition();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();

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

  inline static OfPlayer<bool> firstTime = true;
  inline static bool lastEndlessSelectedState = false;  // kept between levels, not between starts of the game
  float slider_ = 0;                                    // 1: endless
  Playback sliderTween_, shineTween_;
  std::optional<Vec2> shineStartPosition_;  // set by the first sweep
  bool transitionSuspended_ = false, playPending_ = false;
};

}  // namespace game
