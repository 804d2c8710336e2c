#pragma once
#include "game/kits/View.h"

namespace game {

// A window that fades in and out. Its object stays active. All windows share the three events.
class Window : public View<Window> {
  bool StaysActive() const override { return true; }
};

}  // namespace game
