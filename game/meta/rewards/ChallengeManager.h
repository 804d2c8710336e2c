#pragma once
#include "game/Game.h"

namespace game {

// Counted what skins are won with. The ball still asks for it; there is none any more.
class ChallengeManager : public Component {
 public:
  static Ref<ChallengeManager> GetInstance() { return nullptr; }
};

}  // namespace game
