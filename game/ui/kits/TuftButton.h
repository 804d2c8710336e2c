#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace game {

// Shrinks under the finger, and bounces back; also while the game is paused.
class TuftPressable : public Element {
 public:
  float shrinkAnimDuration = 0.07f, shrinkAnimScale = 0.95f, returnAnimDuration = 0.15f;
  bool TuftEnabled = false;  // from its first frame on

  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override;
  void OnTouchCancelled() override { OnRelease({}, false); }

 protected:
  void OnCreated() override;
  void OnStart() override { Init(); }
  void OnDisabled() override;
  virtual void Init();                                           // on its first frame
  void SetTuftButton(Ref<Button> button) { watched_ = button; }  // reacts only while it can be pressed

 private:
  void ScaleTo(float share, float seconds, Ease ease);
  Ref<Button> watched_;
  Vec3 startScale_ = {1, 1, 1};
  Playback tween_;
};

// For a Button with a Picture. Gives it whole, even measures, so that its edges are sharp.
class TuftButton : public TuftPressable {
 public:
  bool overridePixelPerfect = false;  // keeps its size
  Ref<Picture> buttonImage;           // it is at least as large as this one's sprite; its own when none is set

  void MakePixelPerfect();

 protected:
  void Init() override;
};

// Lights up when it is let go.
class TuftSelectable : public TuftButton {
 public:
  float AlphaTarget = 0;  // how bright, up to 1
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
