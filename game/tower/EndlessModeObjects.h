#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {

// Shows or hides an object while the endless mode is on. Does nothing as long as the mode cannot be chosen.
class EndlessModeObjectHandler : public Component {
 public:
  bool FollowState = false;   // false: shows the object in the other mode
  int followSensitivity = 1;  // 0: from the player's choice on; 1: from the start of the run on
  Ref<Group> canvasGroup;
  Ref<GameObject> gameObject;  // must not be this component's own object, which could not be shown again

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();

  bool follows_ = false;
};

// Raises events when the mode is chosen or left.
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
