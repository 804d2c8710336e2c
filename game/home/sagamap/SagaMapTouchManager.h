#pragma once
#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// The touch on the map: its position, and whether it drags or taps. Ignores touches that begin on the interface.
// Positions are pixels from the lower left.
class SagaMapTouchManager : public SingletonMB<SagaMapTouchManager> {
 public:
  bool touchDown = false;
  bool touchMoved = false;                               // has dragged; stays true until the next touch
  Vec2 touchInitialPositionScreen, touchPositionScreen;  // where the touch began, and where the finger is now
  Vec2 touchDeltaPositionScreen;                         // since the last frame
  inline static Event<> onTouchBegan, onTouchEnded;      // raised by any instance

  float Distance() const { return (touchPositionScreen - touchInitialPositionScreen).Length(); }

  // ---- for callers outside this game ----
  static Vec2 ScreenScale(Vec2 pixels);  // as fractions of the screen size
  void SetDeltaPositionScreen(Vec2 pixels) { touchDeltaPositionScreen = pixels; }

 private:
  void OnFrame() override;
  void OnDisabled() override;
  void InputBegan(Vec2 position);
  void InputMoved(Vec2 position);
  void InputEnded();

  Vec2 lastPositionScreen_;
};

}  // namespace game
