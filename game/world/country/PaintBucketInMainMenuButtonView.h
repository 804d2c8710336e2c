#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Offers a paint bucket for the country in return for a video. Hidden until SetEnabled.
class PaintBucketInMainMenuButtonView : public Component {
 public:
  // ---- set in the scene ----
  Ref<Button> button;
  Ref<Label> fillText;
  Ref<Picture> paintBucketColor;  // tinted with the country's colour; may be null
  Ref<Rect> paintBucketParent;    // the flying bucket, drawn over everything and inactive before; may be null
  float secondsBeforeFlight = 0.85f;

  Event<> Click;

  void Initialize();  // works once; SetEnabled calls it, too
  void SetFillAmount(int percent);
  void SetEnabled(bool isEnabled, bool instantly = false);
  void PlayShowAnimation();
  // Returns the animation in which the bucket flies to `target` on the canvas and is poured out. The caller plays it.
  // The button disappears when the flight begins, and the bucket when it is empty.
  Tween PlayApplyAnimation(Vec2 target);
  void UpdateView(bool instantly = false);  // call when the country's colour may have changed
  void OnButtonClicked();

 private:
  void OnCreated() override { Initialize(); }
  void OnEnabled() override;
  Tween MovePaintBucketIn(Vec2 from, Vec2 to) const;
  bool isInitialized_ = false, isEnabled_ = false, isShowing_ = false, isBusy_ = false;
  Vec3 startScale_;  // the button's scale in the scene
};

}  // namespace game
