#pragma once
#include "game/Game.h"

namespace debugger {
using namespace game;

// The tester's tools over a level: buttons to play or win it, and the name of its file. Hidden outside of levels, and
// on every device without access.
class DebugCanvas : public Component {
 public:
  static void AddTo(Rect& screen);

 private:
  void OnFrame() override;
  Ref<Group> tools_;
  Ref<engine::Label> level_;
};

}  // namespace debugger
