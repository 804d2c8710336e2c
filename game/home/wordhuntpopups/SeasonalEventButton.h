#pragma once
#include "game/common/Game.h"

namespace game {

// The button on the home screen that opens the seasonal word hunt. Shows the time until the season ends.
class SeasonalEventButton : public Component {
 public:
  Ref<GameObject> content;  // hidden outside of a season, and when all words are found
  Ref<Button> button;
  Ref<Picture> icon;  // of the season
  Ref<Label> countdownText;
  Ref<GameObject> completedTick;

  static void OnClicked();

 private:
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnPause(bool paused) override {
    if (!paused) Refresh();
  }
  void OnSagaMapActiveChanged(bool active);
  Routine Tick();
  void Refresh();
};

}  // namespace game
