#pragma once
#include "game/kits/SingletonMB.h"

namespace game {

// The player's switch for all sounds. The component makes it hold from the start of the game, and all buttons click.
//
// What else keeps the game silent, for who looks for the reason: all of it while the game is hidden or the phone has no
// device for it (SoundDevice), the music of the second mode while GamePause is held (GSSound), and surf and wind below
// an advert (scenes/startup/Ambience.cpp).
class SoundController : public SingletonMB<SoundController> {
 public:
  static bool IsSoundEnabled();
  static void SetSoundEnabled(bool enabled);  // is heard with ApplyVolume
  static void ApplyVolume();

 private:
  void OnCreated() override;
};

}  // namespace game
