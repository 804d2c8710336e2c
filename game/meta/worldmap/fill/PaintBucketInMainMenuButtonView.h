#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// The offer of a bucket of paint for the country, in return for a video. Hidden until SetEnabled.
class PaintBucketInMainMenuButtonView : public Component {
 public:
  // ---- placed by the author ----
  Ref<Button> button;
  Ref<Label> fillText;
  Ref<Picture> paintBucketColor;  // takes the country's colour; may be missing
  Ref<Rect> paintBucketParent;    // the bucket that flies, over everything and asleep until then; may be missing
  float secondsBeforeFlight = 0.85f;

  Event<> Click;

  void Initialize();  // once; SetEnabled does it, too
  void SetFillAmount(int percent);
  void SetEnabled(bool isEnabled, bool instantly = false);
  void PlayShowAnimation();
  // The bucket flies to a place on the canvas and is turned over; the button goes, and a second later the bucket, too.
  Tween PlayApplyAnimation(Vec2 target);
  void UpdateView(bool instantly = false);  // the colour of the country may be another one
  void OnButtonClicked();

 private:
  void OnCreated() override { Initialize(); }
  void OnEnabled() override;
  Tween MovePaintBucketIn(Vec2 from, Vec2 to) const;
  bool isInitialized_ = false, isEnabled_ = false, isShowing_ = false, isBusy_ = false;
  Vec3 startScale_;  // of the button, as the author placed it
};

}  // namespace game
