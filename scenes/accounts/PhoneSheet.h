#pragma once
#include <string>

#include "game/common/Game.h"

namespace engine {
class Canvas;
}

namespace scenes {

// The common look of simulated phone services: a white sheet above the dimmed game. Closed at first.
struct PhoneSheet {
  base::Ref<engine::GameObject> screen;  // active while the sheet is open
  base::Ref<engine::Rect> sheet;

  PhoneSheet() = default;
  PhoneSheet(engine::Canvas& canvas, float height, const std::string& title, const std::string& note);
  void Open() const;
};

}  // namespace scenes
