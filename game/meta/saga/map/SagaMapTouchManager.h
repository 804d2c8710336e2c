#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The finger on the map: where it is, and whether it drags or taps. What begins on the interface does not count. All
// positions are pixels from the lower left.
class SagaMapTouchManager : public SingletonMB<SagaMapTouchManager> {
 public:
  bool touchDown = false;
  bool touchMoved = false;  // it has dragged; stays so after the release, until the next touch
  Vec2 touchInitialPositionScreen, touchPositionScreen;  // where it came down, and where it is
  Vec2 touchDeltaPositionScreen;                         // since the last frame
  inline static Event<> onTouchBegan, onTouchEnded;      // of whichever there is

  static Vec2 ScreenScale(Vec2 pixels);  // as shares of the screen
  void SetDeltaPositionScreen(Vec2 pixels) { touchDeltaPositionScreen = pixels; }
  float Distance() const { return (touchPositionScreen - touchInitialPositionScreen).Length(); }

 private:
  void OnFrame() override;
  void OnDisabled() override;
  void InputBegan(Vec2 position);
  void InputMoved(Vec2 position);
  void InputEnded();

  Vec2 lastPositionScreen_;
};

}  // namespace game
