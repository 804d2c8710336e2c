#pragma once
#include "game/Game.h"

namespace game {

// The season's hunt on the map, with the time that is left.
class SeasonalEventButton : public Component {
 public:
  Ref<GameObject> content;  // while there is a word to find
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
