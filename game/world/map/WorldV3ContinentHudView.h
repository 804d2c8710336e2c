#pragma once
#include "base/Curve.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace engine {
class Emitter;
}
namespace game {
class WorldV3CountryView;
struct WorldV3ContinentModel;

// Shows the next continent to open, and how many of the necessary countries the player has. A flag flies here from each
// new country.
class WorldV3ContinentHudView : public Component {
 public:
  // ---- set in the scene ----
  Ref<Label> text, countText;
  Ref<Slider> fill;
  Ref<Picture> flagParticle, checkmark;
  Ref<Emitter> puffsParticles;         // around the check mark
  float posYIn = 260, posYOut = -196;  // hidden and visible Y
  // How the flag flies: the fraction of its way, and its scale, by the seconds since the start.
  Curve flagCurve = Curve::EaseInOut(), flagScaleCurve = Curve::EaseInOut(0, 1, 1, 0.45f);

  void Initialize();  // works once; hides the flag and the check mark; animations call it, too
  void SetEnabled(bool isEnabled);
  void SetContinent(const WorldV3ContinentModel* next);  // null: all continents are open
  Wait SetProgress(int current, int total, bool isAnimated);
  Wait ToggleShow(bool isShown, bool isAnimated);
  Wait AnimateProgressTo(int newCount, const WorldV3CountryView& from);
  Wait PlayCompletedAnimation();
  void ResetCompletedState();  // hides the check mark, unless the player has the whole world

 private:
  void OnStart() override { Initialize(); }

  int totalCount_ = 0;
  bool isWorld_ = false, isFull_ = false;
  bool isInitialized_ = false, isShowing_ = true;
  float flagStartScale_ = 1, checkmarkStartScale_ = 1;  // original scales
};

}  // namespace game
