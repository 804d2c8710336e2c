#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace debugger {
using namespace game;

// Where the access button can be dropped to get it out of the way. It comes while the button is held.
class HidePanel : public Component {
 public:
  inline static Event<bool> HideChangeState;  // the button is held, or was let go

  static HidePanel& AddTo(Rect& screen);
  bool Covers(Vec2 point) const;  // on the canvas

 private:
  void OnCreated() override;
  void Show(bool appears);
  Ref<Group> group_;
  Ref<Rect> logo_;
};

}  // namespace debugger
