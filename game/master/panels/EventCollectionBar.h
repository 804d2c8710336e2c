#pragma once
#include <functional>
#include <string>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Emitter.h"
#include "game/Game.h"

namespace game {
class CurrencyFlyFx;

// How many symbols of the event the player has, and what the present step pays. Symbols fly into it and fill it, also
// through several steps.
class EventCollectionBar : public Component {
 public:
  // ---- placed by the author ----
  Ref<Slider> slider;
  Ref<Picture> leftIcon, rightIcon;
  Ref<Label> barText, rightIconText;
  Ref<GameObject> eventTimerParent;  // these three may be missing
  Ref<Label> eventTimerText;
  Ref<Button> wholeBarButton;
  Ref<CurrencyFlyFx> flights;
  Ref<Emitter> fireWorksFx;   // over the prize of a full step
  float barFillTimer = 1.5f;  // in which symbols fill the bar that fill no step

  void Init(bool hasTimer);  // with what the event says now
  // With the timer comes the button that opens the popup.
  void Init(int value, int maximum, const std::string& leftSprite, const std::string& rightSprite, double rightValue,
            bool hasTimer);
  void UpdateBarValues(int value, int maximum, const std::string& rightSprite, double rightValue);
  void PlayParticles(int amount);
  void OnInfoClick();  // opens the popup in the lobby
  // `step` is the one that they begin to fill. Init ends it early, and calls back, too.
  void CollectSymbols(int amount, float delay, int step, int depth, std::function<void()> onComplete);

 private:
  struct Prize {
    int effort;
    std::string sprite;
    double amount;
  };
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { timerCoroutine_.Stop(); }
  void StartTimer();
  Routine ShowTime();
  void LetFly(int amount);
  void Burst();
  static Prize PrizeOf(int step);
  Tween CountTo(int value, float seconds);
  void Fill(int rest, float delay, int step, int depth);

  int value_ = 0, maxValue_ = 1;
  float iconScale_ = 1;  // of the prize, before they began to fly
  bool hasTimer_ = false;
  bool isAnimation_ = false;
  Event<> onCollected_;
  RoutineHandle timerCoroutine_;
};

}  // namespace game
