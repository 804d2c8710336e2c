#pragma once
#include "base/Event.h"
#include "game/common/Game.h"

namespace debugger {
using namespace game;

// The tester hides the DebugAccessButton by dragging it onto this panel. Visible while the button is held.
class HidePanel : public Component {
 public:
  inline static Event<bool> HideChangeState;  // true: the button is held; false: it was released

  static HidePanel& AddTo(Rect& screen);
  bool Covers(Vec2 point) const;  // `point` is on the canvas

 private:
  void OnCreated() override;
  void Show(bool appears);
  Ref<Group> group_;
  Ref<Rect> logo_;
};

}  // namespace debugger
