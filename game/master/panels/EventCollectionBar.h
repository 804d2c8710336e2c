#pragma once
#include <functional>
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class CurrencyFlyFx;

// How many symbols of the event the player has, and what the present step pays. Symbols fly into it and fill it, also
// through several steps.
class EventCollectionBar : public Component {
 public:
  // ---- placed by the author ----
  Ref<Slider> _slider;
  Ref<Picture> _leftIcon, _rightIcon;
  Ref<Label> _barText, _rightIconText, _eventTimerText;
  Ref<CurrencyFlyFx> _flights;

  void Init();  // with what the event says now
  void PlayParticles(int amount);
  // `step` is the one that they begin to fill.
  void CollectSymbols(int amount, float delay, int step, int depth, std::function<void()> onComplete);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void ShowTime();
  void ShowStep(int step, int value);
  Tween CountTo(int value, float seconds);
  void Fill(int rest, float delay, int step, int depth, const std::function<void()>& onComplete);

  int _value = 0, _maxValue = 1;
  bool _isAnimation = false;
  Playback _animation;
};

}  // namespace game
