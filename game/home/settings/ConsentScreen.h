#pragma once
#include <functional>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace engine {
class Toggle;
}

namespace game {

// Asks a new player for consent to the use of personal data. Lies above everything, also above the loading screen:
// popups cannot ask, since they are held back until the map is shown. Both switches are off until the player moves
// them.
class ConsentScreen : public SingletonMB<ConsentScreen> {
 public:
  Ref<GameObject> screen;  // inactive until Open
  Ref<Toggle> ads, analytics;
  Ref<Button> allowAll, next, policy;  // `next` keeps the switches as they are

  void Open(std::function<void()> answered);  // calls back once, when the player's choices are stored

 private:
  void OnCreated() override;
  void Answer(bool allowsAds, bool allowsAnalytics);

  std::function<void()> answered_;
};

}  // namespace game
