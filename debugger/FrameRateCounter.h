#pragma once
#include "game/common/Game.h"

namespace debugger {
using namespace game;

// Shows the number of pictures per second at the top of the screen.
class FrameRateCounter : public Component {
 public:
  static void AddTo(Rect& screen);  // initially hidden
  static bool IsShown();
  static void Show(bool shown);

 private:
  void OnEnabled() override;
  void OnFrame() override;
  inline static Ref<FrameRateCounter> instance;
  Ref<engine::Label> text_;
  int frames_ = 0;
  double since_ = 0;
};

}  // namespace debugger
