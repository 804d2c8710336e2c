#pragma once
#include <optional>

#include "game/Game.h"
#include "game/sound/SagaMapSoundEffectType.h"

namespace game {
class mc;

// What a won bonus or boss level adds to the win: it comes with the coins. Without such levels its object sleeps.
class ExoticLevelEndScreen : public Component {
 public:
  Ref<GameObject> bonusEndScreen, bossEndScreen;  // with a burst of confetti
  std::optional<SagaMapSoundEffectType> exoticLevelWonSound;

 private:
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnCoinViewShow();
  void Celebrate(const Ref<GameObject>& screen);

  Ref<mc> ball_;
};

}  // namespace game
