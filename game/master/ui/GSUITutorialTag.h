#pragma once
#include <functional>
#include <string>

#include "game/Game.h"

namespace engine {
class Toggle;
}

namespace game {
class GSEvents;

// Lets a lesson find a button or switch by its name, and go on when the player uses it. While it sleeps it does
// neither.
class GSUITutorialTag : public Component {
 public:
  std::string tag;
  Ref<Button> button;  // what is used, when it is not the object itself; the same for the other one
  Ref<Toggle> toggle;
  GSEvents* events = nullptr;  // where the lessons listen; the second mode's own when not set
  std::function<void()> OnClickAction;

  const std::string& GetTag() const { return tag; }
  void ForceClick();  // as if the player had tapped

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUsed();
  void OnToggled(bool) { OnUsed(); }
};

}  // namespace game
