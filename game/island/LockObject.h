#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// The lock on the second mode's tab in the navigation bar. Hides the tab if the mode is disabled, and locks it until
// the player has unlocked the mode. A tap on the lock shows the required level.
class LockObject : public Component {
 public:
  Ref<GameObject> lockObject;  // the padlock
  Ref<Group> lockToolTip;
  Ref<Label> lockToolTipText;

  void OnLock();  // call when the tab is pressed: opens the tab, or shows the required level

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual bool IsOffered() const;
  virtual bool IsUnlocked() const;
  virtual std::string Condition() const;
  Playback fade_;
};

// The lock on the tab of the world map, which the player unlocks by filling countries.
class LockObjectWM : public LockObject {
  bool IsOffered() const override;
  bool IsUnlocked() const override;
  std::string Condition() const override;
};

}  // namespace game
