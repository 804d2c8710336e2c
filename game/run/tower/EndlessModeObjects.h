#pragma once
#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// Shows or hides an object, depending on the endless mode. Does nothing while the configuration does not offer the
// mode.
class EndlessModeObjectHandler : public Component {
 public:
  bool FollowState = false;   // true: shows the object in endless mode; false: in the other mode
  int followSensitivity = 1;  // 0: reacts when the player chooses the mode; 1: reacts when the run starts
  Ref<Group> canvasGroup;
  Ref<GameObject> gameObject;  // not the object of this component, since it could not be shown again

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();

  bool follows_ = false;
};

// Raises the event for the chosen mode in OnEnabled and at each EndlessGenerator::OnStateChanged, also if the
// mode is the same as before.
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
  Event<> onWorldChangeNotActive;  // raised in OnCreated if the mode has no scenery of its own

 protected:
  void OnCreated() override;
};

}  // namespace game
