#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// The offer of a bucket of paint for the country, in return for a video.
class PaintBucketInMainMenuButtonView : public Component {
 public:
  // ---- placed by the author ----
  Ref<Button> button;
  Ref<Label> fillText;
  Ref<Rect> paintBucketParent;  // the bucket that flies, over everything and asleep until then; may be missing

  Event<> Click;

  void SetFillAmount(int percent);
  void SetEnabled(bool isEnabled);
  // The bucket flies to a place on the canvas and is turned over.
  Tween ApplyAnimation(Vec2 target);

 private:
  void OnCreated() override;
};

}  // namespace game
