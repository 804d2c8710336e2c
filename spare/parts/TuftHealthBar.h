#pragma once
#include <optional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class TuftSlider;

// A health bar with an animation for hits: the health drops, a trail follows, and the bar flashes. It jumps to a larger
// size and shrinks back.
class TuftHealthBar : public Component {
 public:
  struct AnimationSettings {
    float Duration = 0.5f;
    Ease EaseType = Ease::Linear;
    float Delay = 0;
  };
  // Each may be null.
  Ref<Rect> inner;                                                  // the part that changes its size
  Ref<TuftSlider> health, damage, highlightYellow, highlightWhite;  // each needs a Picture
  Ref<Label> label;
  std::string labelFormat = "{0}";  // {0} is the health, {1} the maximum
  AnimationSettings healthSettings, damageSettings, scaleSettings, yellowHighlightSettings, whiteHighlightSettings;
  float maxScale = 1.5f, whiteStartAlpha = 1, yellowStartAlpha = 1;

  void Set(int max, int current);    // without animation
  void Stop() { sequence_.Stop(); }  // keeps the present look

  // ---- for callers outside this game ----
  void Animate(int max, int current);  // with the animation of a hit

 private:
  void OnStart() override;
  void RestoreScale();
  void ShowValue(int value);

  int healthMax_ = 0, healthValueUpdate_ = 0;
  Playback sequence_;
  std::optional<Vec3> innerScale_;  // the normal scale; the next Set or Animate restores it if a hit was stopped
};

}  // namespace game
