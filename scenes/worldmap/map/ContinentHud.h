#pragma once
#include "game/Game.h"

namespace game {
struct WorldV3ContinentModel;
struct WorldV3CountryModel;
}  // namespace game

namespace scenes {

// The continent that opens next, and how many countries are still needed. A flag flies there from each new one.
class WorldV3ContinentHudView : public engine::Component {
 public:
  // ---- placed by the author ----
  base::Ref<engine::Label> text, countText;
  base::Ref<engine::Slider> fill;
  base::Ref<engine::Picture> flagParticle, checkmark;

  void SetContinent(const game::WorldV3ContinentModel* next);  // null: all are open
  void SetProgress(int current, int total, bool isAnimated);
  void ToggleShow(bool isShown, bool isAnimated);
  base::Wait AnimateProgressTo(int newCount, const game::WorldV3CountryModel& from);
  base::Wait PlayCompletedAnimation();
  void ResetCompletedState();

 private:
  int totalCount_ = 0;
  bool isShowing_ = true;
};

WorldV3ContinentHudView& AddContinentHud(engine::Rect& screen);

}  // namespace scenes
