#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {

// Shrinks under the finger and bounces back. Also while the game is paused.
class TuftPressable : public Element {
 public:
  float shrinkAnimDuration = 0.07f, shrinkAnimScale = 0.95f, returnAnimDuration = 0.15f;
  bool TuftEnabled = false;  // true from its first frame on

  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override;
  void OnTouchCancelled() override { OnRelease({}, false); }

 protected:
  void OnCreated() override;
  void OnStart() override { Init(); }
  void OnDisabled() override;
  virtual void Init();                                           // called in its first frame
  void SetTuftButton(Ref<Button> button) { watched_ = button; }  // shrinks only while `button` is interactable

 private:
  void ScaleTo(float share, float seconds, Ease ease);
  Ref<Button> watched_;
  bool isPressed_ = false;
  Vec3 startScale_ = {1, 1, 1};
  Playback tween_;
};

// For a Button with a Picture. Rounds its size up to even numbers of canvas units, and its position to whole numbers.
class TuftButton : public TuftPressable {
 public:
  bool overridePixelPerfect = false;  // keeps the authored size
  Ref<Picture> buttonImage;           // the button is at least as large as this sprite; null: its own picture

  void MakePixelPerfect();

 protected:
  void Init() override;
};

// A TuftButton that also lights up when released, if AlphaTarget is above 0.
class TuftSelectable : public TuftButton {
 public:
  float AlphaTarget = 0;  // alpha of the light at its brightest, 0 to 1
  float flashUp = 0.2f, flashDown = 0.7f;

  void ResetHighlight();
  void OnPress(Vec2 point) override;
  void OnRelease(Vec2 point, bool inside) override;

 protected:
  void Init() override;
  void OnDisabled() override;

 private:
  void RemoveHighlight();
  Ref<Group> highlightImage_;
  Playback highlightChain_;
};

}  // namespace game
