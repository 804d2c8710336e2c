#pragma once
#include "game/Game.h"

namespace scenes {

// Offers the country that one level can win now, with the time that is left.
class WorldV3StartQuestPanelView : public engine::Component {
 public:
  base::Ref<engine::Rect> panel;
  base::Ref<engine::Picture> countryFlag;
  base::Ref<engine::Label> countryTitle, timerText;
  base::Ref<engine::Button> startButton, closeButton;

  void Show();
  void Hide();

 private:
  void OnCreated() override;
  void OnFrame() override;
  void Start();
};

// Also the button beside the map that opens it, while there is something to win.
void AddQuestPanel(engine::Rect& buttons, engine::Rect& screen);

}  // namespace scenes
