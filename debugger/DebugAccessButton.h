#pragma once
#include "game/common/Game.h"

namespace debugger {
using namespace game;
class HidePanel;

// The round button at the edge of the screen on a tester's device. A tap opens the debug screen. The tester can drag
// the button anywhere; when released, it moves to the left or right edge. Dropped on the panel at the bottom, it stays
// hidden until the debug screen is opened or the program starts again. One dot on the button is green while an
// interstitial is loaded, the other while a rewarded video is loaded.
class DebugAccessButton : public Component {
 public:
  static DebugAccessButton& AddTo(Rect& screen);

 private:
  void OnCreated() override;
  void FollowAccess();
  void Press(Vec2 point);
  void Drag(Vec2 point, Vec2 moved);
  void Release(Vec2 point);
  void SnapToEdge();
  void OnFrame() override;

  Ref<Rect> button_;
  Ref<HidePanel> hidePanel_;
  Ref<Picture> interstitial_, video_;
  double nextLook_ = 0;
  float way_ = 0;  // how far the finger has moved
};

}  // namespace debugger
