#pragma once
#include "base/Event.h"
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {
class WorldV3MapController;
}  // namespace game

namespace scenes {

// Adds a countdown of the quest's remaining minutes and seconds, such as "14:32".
engine::Label& AddQuestTimer(engine::Rect& parent, const engine::Layout& layout);

// Shows the country that the quest can win and the task, and a button that starts the quest's level.
class WorldV3StartQuestPanelView : public engine::Component {
 public:
  // ---- placed in the scene ----
  base::Ref<engine::Rect> panel;
  base::Ref<engine::Picture> countryFlag, countryShape;
  base::Ref<engine::Label> countryTitle, questObjectiveText;
  base::Ref<engine::Button> startButton, closeButton;
  base::Ref<engine::Transform> timer;  // the icon beside the countdown; wobbles every second

  base::Event<> StartClick, CloseClick;
  void Show();  // does nothing without a quest
  void Hide();
  void EnterAnimation();  // played by Show
  void UpdateTimer();     // called in each frame; hides the panel when the quest ends

 private:
  void OnCreated() override;
  void OnFrame() override { UpdateTimer(); }
  int lastRemainingSeconds_ = -1;
  bool wasShown_ = false;
};
WorldV3StartQuestPanelView& AddQuestPanel(engine::Rect& screen);

}  // namespace scenes
