#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Shows which symbols the running event collects, and how long it lasts. While the event is locked, a tap says why,
// until the next one, wherever that is.
class EventNavButton : public Component {
 public:
  // ---- placed by the author ----
  Ref<Picture> buttonImage;
  Ref<Button> button;
  Ref<Label> timerText;
  Ref<Rect> tooltipRectTransform;

  virtual void OnNewEventStart();
  virtual void OnButtonClicked() { ToggleTooltip(); }
  void StartTimer();  // shows the time at once, and from then on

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

// In the second mode, until the player has reached the island that unlocks the event.
class MasterEventNavButton : public EventNavButton {
 public:
  Ref<Label> tooltipText;

  void OnNewEventStart() override;

 private:
  void OnEnabled() override;
};

// On the map. It leads to the event, and begins the next one while the second mode is closed.
class SagaEventNavButton : public EventNavButton {
 public:
  void OnNewEventStart() override;
  void OnButtonClicked() override;

 private:
  void OnEnabled() override;
  void BeforeTimeIsShown() override;
};

}  // namespace game
