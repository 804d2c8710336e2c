#pragma once
#include "game/Game.h"

namespace game {

// The button of the season's hunt on the map, with the remaining time.
class SeasonalEventButton : public Component {
 public:
  Ref<GameObject> content;  // shown while there is a word to find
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
