#pragma once
#include <functional>
#include <string>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Emitter.h"
#include "game/common/Game.h"

namespace game {
class CurrencyFlyFx;

// Shows the number of collected symbols and the prize of the current step. Symbols fly into the bar, and can complete
// several steps.
class EventCollectionBar : public Component {
 public:
  // ---- set in the scene ----
  Ref<Slider> slider;
  Ref<Picture> leftIcon, rightIcon;
  Ref<Label> barText, rightIconText;
  Ref<GameObject> eventTimerParent;  // may be null, like `eventTimerText` and `wholeBarButton`
  Ref<Label> eventTimerText;
  Ref<Button> wholeBarButton;
  Ref<Group> touches;  // of the bar and all its parts; may be null
  Ref<CurrencyFlyFx> flights;
  Ref<Emitter> fireWorksFx;   // over the prize of a completed step
  float barFillTimer = 1.5f;  // seconds in which the bar grows if the symbols complete no step

  void Init(bool hasTimer);  // shows the event's current state
  // `hasTimer`: shows the remaining time, and a button that calls OnInfoClick.
  void Init(int value, int maximum, const std::string& leftSprite, const std::string& rightSprite, double rightValue,
            bool hasTimer);
  void UpdateBarValues(int value, int maximum, const std::string& rightSprite, double rightValue);
  void PlayParticles(int amount);
  void OnInfoClick();                       // opens the popup that explains the event; does nothing outside the lobby
  void SetTakesTouches(bool takesTouches);  // false: touches reach what is behind the bar, such as the tower
  // `step`: the current step before these symbols. `depth`: pass 0; the function calls itself with higher numbers. Init
  // ends the animation early; `onComplete` is called then, too.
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
  float iconScale_ = 1;  // original scale of the prize
  bool hasTimer_ = false;
  bool isAnimation_ = false;
  Event<> onCollected_;
  RoutineHandle timerCoroutine_;
};

}  // namespace game
