#pragma once
#include "game/kits/View.h"

namespace game {

// A window that fades in and out. Its object stays active, and the three events are those of all windows.
class Window : public View<Window> {
  bool StaysActive() const override { return true; }
};

}  // namespace game
