#pragma once
#include "game/kits/SingletonMB.h"

namespace game {

// The player's switch for all sounds. The component makes it hold from the start of the game, and all buttons click.
class SoundController : public SingletonMB<SoundController> {
 public:
  static bool IsSoundEnabled();
  static void SetSoundEnabled(bool enabled);  // is heard with ApplyVolume
  static void ApplyVolume();

 private:
  void OnCreated() override;
};

}  // namespace game
