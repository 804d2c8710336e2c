#pragma once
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

  void SetEnabled(bool isEnabled);
  void SetContinent(const WorldV3ContinentModel* next);  // null: all are open
  Wait SetProgress(int current, int total, bool isAnimated);
  Wait ToggleShow(bool isShown, bool isAnimated);
  Wait AnimateProgressTo(int newCount, const WorldV3CountryView& from);
  Wait PlayCompletedAnimation();
  void ResetCompletedState();

 private:
  int totalCount_ = 0;
  bool isShowing_ = true;
};

}  // namespace game
