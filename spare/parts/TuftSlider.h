#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// A bar. To show how full it is, it changes the width of its object; one end stays in place.
class TuftSlider : public Component {
 public:
  bool leftToRight = true;
  float slideDuration = 0.7f;
  Ease easeType = Ease::OutCirc;
  float fill = 1;            // initial value
  bool initOnAwake = false;  // calls Init before the first frame

  void Init();  // stores the present width as the full width; call it before anything else
  void SetFill(float value, bool animated = false);  // 0 to 1; ignores changes below 0.01
  float CurrentFill() const { return fill; }
  void SetCurrentFill(float value);  // unlike SetFill, also shows changes below 0.01
  void ClearTween();                 // stops the animation at its present value
  Ref<Picture> Graphic() const;      // its own picture, unless SetGraphic has set another

  // ---- for callers outside this game ----
  void SetAnimatedFill(float value) { SetFill(value, true); }
  void SetGraphic(Ref<Picture> graphic) { graphic_ = graphic; }

 private:
  void OnStart() override;
  void Show(float value);
  Ref<Picture> graphic_;
  Vec2 initialSizeDelta_;
  float initialWidth_ = 0;
  float lastFill_ = -1000;
  bool isInitialised_ = false;
  Playback tween_;
};

}  // namespace game
