#pragma once
#include "game/Game.h"

namespace debugger {
using namespace game;

// What testers see over a level: buttons that play or win it, and the name of its file. Hidden elsewhere, and on every
// device without access.
class DebugCanvas : public Component {
 public:
  static void AddTo(Rect& screen);

 private:
  void OnFrame() override;
  Ref<Group> tools_;
  Ref<engine::Label> level_;
};

}  // namespace debugger
