#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Before a level starts: the choice between the level and the tower without an end. Not built yet, so that nobody can
// choose.
class PreStartScreen : public SingletonMB<PreStartScreen> {
 public:
  bool IsEndlessSelected() const { return false; }
};

}  // namespace game
