#pragma once
#include <functional>
#include <string>

#include "game/common/Game.h"

namespace engine {
class Toggle;
}

namespace game {
class GSEvents;

// Lets lessons find a button or toggle by its tag, and continues the lesson when the player uses it. Works only while
// it is active.
class GSUITutorialTag : public Component {
 public:
  std::string tag;
  Ref<Button> button;          // null: uses the button on the same object, if there is one
  Ref<Toggle> toggle;          // null: likewise
  GSEvents* events = nullptr;  // bus of the lessons; null: the second mode's bus
  std::function<void()> OnClickAction;

  const std::string& GetTag() const { return tag; }

  // ---- for callers outside this game ----
  void ForceClick();  // simulates a tap on a button; does nothing for a toggle

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUsed();
  void OnToggled(bool) { OnUsed(); }
};

}  // namespace game
