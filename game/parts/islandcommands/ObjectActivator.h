#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/tween/Ease.h"
#include "game/common/Game.h"

namespace game {

// Switches a group of objects between named states, such as SetState("ingame"). Unknown names are ignored.
class ObjectActivator : public Component {
 public:
  struct State {  // the state of one object; several objects can use the same name
    std::string name;
    Ref<GameObject> target;
    float duration = 0;               // of animated changes
    std::optional<Color> color = {};  // for picture and text
    std::optional<float> scale = {};
    std::optional<Vec2> position = {};
    Ease easing = Ease::Linear;
    std::optional<bool> isVisible = {};
    std::optional<bool> isEnabled = {};  // for the button
  };
  std::vector<State> states;

  void SetState(const std::string& name);
};

}  // namespace game
