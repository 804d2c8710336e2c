#pragma once
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "spare/common/Promise.h"

namespace game {

// Lets icons appear around a point and fly to another point. Both points are relative to the middle of this component's
// area.
class ScreenspaceCurrencyScreen : public Component {
 public:
  Event<> Spawn, Remove;  // raised for each icon, when it appears and when it has landed

  // Each icon is a copy of this picture with its own sprite. If the picture was made from a template, its children are
  // copied as well.
  Ref<Picture> prototypeImage;
  float moveDuration = 0.5f;
  float explodeDistance = 70;
  float explodeDuration = 0.1f;
  // In seconds. One icon appears in each frame, or several if this interval is shorter than a frame. A longer interval
  // does not delay the icons.
  float spawnInterval = 0.1f;

  void Initialize();  // hides the prototype
  // Activates the area until the last icon has landed. The returned promise is resolved then, even if the area was
  // deactivated in the meantime.
  Promise Play(int amount, const std::string& sprite, Vec2 start, Vec2 end);

 private:
  Routine Burst(int amount, std::string sprite, Vec2 start, Vec2 end, Promise landed);
  void AddIcon(const std::string& sprite, Vec2 start, Vec2 end, std::shared_ptr<int> alive);

  int bursts_ = 0;
};

// Gives the game access to the ScreenspaceCurrencyScreen.
class ScreenspaceCurrencyController : public KnownFromStart<ScreenspaceCurrencyController> {
 public:
  Ref<ScreenspaceCurrencyScreen> screenspaceCurrencyScreen;

  Promise Play(int amount, const std::string& sprite, Vec2 start, Vec2 end) {
    return screenspaceCurrencyScreen->Play(amount, sprite, start, end);
  }

 protected:
  virtual void OnPlayHaptic() {}  // called for each icon that appears, and for each that has landed
  void OnStart() override;
  void OnDestroyed() override;
};

}  // namespace game
