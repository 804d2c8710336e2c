#pragma once
#include "base/Curve.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace engine {
class Emitter;
}
namespace game {
class WorldV3CountryView;
struct WorldV3ContinentModel;

// The continent that opens next, and how many countries are still needed. A flag flies there from each new one.
class WorldV3ContinentHudView : public Component {
 public:
  // ---- placed by the author ----
  Ref<Label> text, countText;
  Ref<Slider> fill;
  Ref<Picture> flagParticle, checkmark;
  Ref<Emitter> puffsParticles;         // around the tick
  float posYIn = 260, posYOut = -196;  // hidden and shown
  // Of the flag, by the seconds that it flies: how far it is on its way, and which part of its size it has.
  Curve flagCurve = Curve::EaseInOut(), flagScaleCurve = Curve::EaseInOut(0, 1, 1, 0.45f);

  void Initialize();  // once; hides the flag and the tick. What plays them does it, too
  void SetEnabled(bool isEnabled);
  void SetContinent(const WorldV3ContinentModel* next);  // null: all are open
  Wait SetProgress(int current, int total, bool isAnimated);
  Wait ToggleShow(bool isShown, bool isAnimated);
  Wait AnimateProgressTo(int newCount, const WorldV3CountryView& from);
  Wait PlayCompletedAnimation();
  void ResetCompletedState();  // no tick, until the whole world is full

 private:
  void OnStart() override { Initialize(); }

  int totalCount_ = 0;
  bool isWorld_ = false, isFull_ = false;
  bool isInitialized_ = false, isShowing_ = true;
  float flagStartScale_ = 1, checkmarkStartScale_ = 1;  // as the author placed them
};

}  // namespace game
