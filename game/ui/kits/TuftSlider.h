#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Lets its object fill up by its width, from one side.
class TuftSlider : public Component {
 public:
  bool leftToRight = true;
  float slideDuration = 0.7f;
  Ease easeType = Ease::OutCirc;
  float fill = 1;  // at first
  bool initOnAwake = false;

  void Init();  // takes its present width as the full one; until then nothing changes
  void SetFill(float value, bool animated = false);  // 0 to 1; differences below 0.01 are not shown
  void SetAnimatedFill(float value) { SetFill(value, true); }
  float CurrentFill() const { return fill; }
  void SetCurrentFill(float value);  // exactly
  void ClearTween();                 // leaves it where it is
  Ref<Picture> Graphic() const;      // its own, unless another one is set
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
