#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}

namespace scenes {

// The buttons of an offer. The scene subscribes to them.
class ExoticLevelOffer : public game::Component {
 public:
  game::Ref<game::Button> play, skip;
};

// The offers of a bonus level and of a boss level.
void AddExoticLevelPopups(engine::Templates& templates);

}  // namespace scenes
