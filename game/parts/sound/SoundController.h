#pragma once
#include "game/common/helpers/SingletonMB.h"

namespace game {

// The setting that switches all sounds on and off. The component applies the setting when the game starts, and makes
// all buttons click.
//
// Other reasons for silence: the game is hidden, or the phone has no sound device (SoundDevice); GamePause is held,
// which stops the music of the second mode (GSSound); an advert is shown, which stops surf and wind
// (scenes/startup/Ambience.cpp).
class SoundController : public SingletonMB<SoundController> {
 public:
  static bool IsSoundEnabled();
  static void SetSoundEnabled(bool enabled);  // stores the setting; call ApplyVolume to apply it
  static void ApplyVolume();

 private:
  void OnCreated() override;
};

}  // namespace game
