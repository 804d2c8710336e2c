#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {

// Shows or hides something while the endless mode is on. Changes nothing as long as nobody can choose the mode.
class EndlessModeObjectHandler : public Component {
 public:
  bool FollowState = false;   // false: it is there in the other mode
  int followSensitivity = 1;  // 0: from the choice before the start on; 1: from the start on
  Ref<Group> canvasGroup;
  Ref<GameObject> gameObject;  // not its own: that could not come back

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();

  bool follows_ = false;
};

// Calls what the author hung on the choice of the mode.
class OnEndlessModeChangedCallback : public Component {
 public:
  Event<> OnEndlessSelected, OnEndlessUnselected;
  bool DeactivateObjectOnAbNotSelected = false;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
};

class EndlessModeCosmeticWorld : public Component {
 public:
  Event<> onWorldChangeNotActive;  // the mode has no world of its own

 protected:
  void OnCreated() override;
};

}  // namespace game
