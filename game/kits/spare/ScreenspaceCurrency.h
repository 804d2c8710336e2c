#pragma once
#include <string>

#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/Promise.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Lets icons pop out around a point of its area and fly to another one. Points are seen from the middle of the area.
class ScreenspaceCurrencyScreen : public Component {
 public:
  Event<> Spawn, Remove;  // for each icon, when it comes and when it has landed

  // Each icon is a copy of it with its own sprite; what lies inside it comes along when it was made from a template.
  Ref<Picture> prototypeImage;
  float moveDuration = 0.5f;
  float explodeDistance = 70;
  float explodeDuration = 0.1f;
  float spawnInterval = 0.1f;  // one icon a frame; when it is shorter than a frame, several

  void Initialize();  // hides the prototype
  // Shows the area until the last icon has landed, which comes also when it is hidden meanwhile.
  Promise Play(int amount, const std::string& sprite, Vec2 start, Vec2 end);

 private:
  Routine Burst(int amount, std::string sprite, Vec2 start, Vec2 end, Promise landed);
  void AddIcon(const std::string& sprite, Vec2 start, Vec2 end, std::shared_ptr<int> alive);

  int bursts_ = 0;
};

// Where the game finds that screen.
class ScreenspaceCurrencyController : public KnownFromStart<ScreenspaceCurrencyController> {
 public:
  Ref<ScreenspaceCurrencyScreen> screenspaceCurrencyScreen;

  Promise Play(int amount, const std::string& sprite, Vec2 start, Vec2 end) {
    return screenspaceCurrencyScreen->Play(amount, sprite, start, end);
  }

 protected:
  virtual void OnPlayHaptic() {}  // for each icon that comes, and each that has landed
  void OnStart() override;
  void OnDestroyed() override;
};

}  // namespace game
