#pragma once
#include <optional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class TuftSlider;

// A bar that takes hits: the health drops, a trail follows, it lights up and swells.
class TuftHealthBar : public Component {
 public:
  struct AnimationSettings {
    float Duration = 0.5f;
    Ease EaseType = Ease::Linear;
    float Delay = 0;
  };
  // Each may be missing.
  Ref<Rect> inner;                                                  // swells
  Ref<TuftSlider> health, damage, highlightYellow, highlightWhite;  // each with a Picture
  Ref<Label> label;
  std::string labelFormat = "{0}";  // {1} is the maximum
  AnimationSettings healthSettings, damageSettings, scaleSettings, yellowHighlightSettings, whiteHighlightSettings;
  float maxScale = 1.5f, whiteStartAlpha = 1, yellowStartAlpha = 1;

  void Set(int max, int current);      // at once
  void Animate(int max, int current);  // as a hit
  void Stop() { sequence_.Stop(); }    // leaves it as it is

 private:
  void OnStart() override;
  void RestoreScale();
  void ShowValue(int value);

  int healthMax_ = 0, healthValueUpdate_ = 0;
  Playback sequence_;
  std::optional<Vec3> innerScale_;  // to which it returns from a hit, also from one that was stopped
};

}  // namespace game
