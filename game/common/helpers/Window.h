#pragma once
#include "game/common/helpers/View.h"

namespace game {

// A window that fades in and out. Its object stays active while it is hidden. All windows share the three events of
// View.
class Window : public View<Window> {
  bool StaysActive() const override { return true; }
};

}  // namespace game
