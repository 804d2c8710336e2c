#pragma once
#include "game/common/Game.h"

namespace debugger {
using namespace game;

// The tester's tools over a level: buttons that let the level play by itself or win it, and the name of its file. Shown
// only in levels, and only if the tester has switched on "Debug button and level tools" in the debug screen
// (OptionsPage).
class DebugCanvas : public Component {
 public:
  static void AddTo(Rect& screen);

 private:
  void OnFrame() override;
  Ref<Group> tools_;
  Ref<engine::Label> level_;
};

}  // namespace debugger
