#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/tween/Ease.h"
#include "game/Game.h"

namespace game {

// Switches a group of objects between looks that have names: SetState("ingame"). A name that it does not know does
// nothing.
class ObjectActivator : public Component {
 public:
  struct State {  // what one object does in a state; several may share a name
    std::string name;
    Ref<GameObject> target;
    float duration = 0;               // of what changes gradually
    std::optional<Color> color = {};  // of its picture and its text
    std::optional<float> scale = {};
    std::optional<Vec2> position = {};
    Ease easing = Ease::Linear;
    std::optional<bool> isVisible = {};
    std::optional<bool> isEnabled = {};  // its button
  };
  std::vector<State> states;

  void SetState(const std::string& name);
};

}  // namespace game
