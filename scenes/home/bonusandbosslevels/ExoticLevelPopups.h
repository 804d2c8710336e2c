#pragma once
#include "game/common/Game.h"

namespace scenes {

// The buttons of an offer. The scene subscribes to them.
class ExoticLevelOffer : public game::Component {
 public:
  game::Ref<game::Button> play, skip;
};

}  // namespace scenes
