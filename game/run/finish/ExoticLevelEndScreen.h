#pragma once
#include <optional>

#include "game/common/Game.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"

namespace game {
class mc;

// Celebrates a won bonus or boss level while the won coins are shown. Deactivates its object if the tuning enables
// neither kind of level.
class ExoticLevelEndScreen : public Component {
 public:
  Ref<GameObject> bonusEndScreen, bossEndScreen;  // shown with a burst of confetti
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
