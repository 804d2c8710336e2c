#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class NavBarLegacyGenericButton;

// Lies on the tab of the second mode: no tab without the mode, and a locked one until the player has come far enough.
// A tap on the lock says how far that is.
class LockObject : public Component {
 public:
  Ref<GameObject> lockObject;  // the padlock
  Ref<Group> lockToolTip;
  Ref<Label> lockToolTipText;

  void OnLock();  // in place of the tab's own ButtonPressed

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual bool IsOffered() const;
  virtual bool IsUnlocked() const;
  virtual std::string Condition() const;
  Playback fade_;
};

// The same on the tab of the world.
class LockObjectWM : public LockObject {
  bool IsOffered() const override;
  bool IsUnlocked() const override;
  std::string Condition() const override;
};

}  // namespace game
