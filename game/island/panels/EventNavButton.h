#pragma once
#include <string>

#include "game/common/Game.h"

namespace game {

// Shows the symbol of the running event and the remaining time. While the event is locked, a tap on the button shows
// the reason in a tooltip.
class EventNavButton : public Component {
 public:
  // ---- set in the scene ----
  Ref<Picture> buttonImage;
  Ref<Button> button;
  Ref<Label> timerText;
  Ref<Rect> tooltipRectTransform;

  virtual void OnNewEventStart();
  virtual void OnButtonClicked() { ToggleTooltip(); }
  void StartTimer();  // updates the time now, and then several times a second

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual void BeforeTimeIsShown() {}
  void ToggleTooltip();
  bool IsCountingDown() const { return timerCoroutine_.IsRunning(); }

 private:
  void OnCreated() override;
  void OnFrame() override;
  void HideTooltip();
  void CloseTooltip();
  Routine CountDown();
  void ShowTime();
  RoutineHandle timerCoroutine_;
};

// For the second mode, while the event is locked. Disappears when the player reaches the island that unlocks the event:
// EventCollectionBar shows the event from then on.
class MasterEventNavButton : public EventNavButton {
 public:
  Ref<Label> tooltipText;

  void OnNewEventStart() override;

 private:
  void OnEnabled() override;
};

// For the map. A tap opens the panel of the event. Begins the next event when the time is over, unless the second mode
// is running.
class SagaEventNavButton : public EventNavButton {
 public:
  void OnNewEventStart() override;
  void OnButtonClicked() override;

 private:
  void OnEnabled() override;
  void BeforeTimeIsShown() override;
};

}  // namespace game
