#include "game/ui/SoundController.h"

#include "game/config/RunConfigs.h"
#include "game/kits/PlayerPrefsKeys.h"

namespace game {

bool SoundController::IsSoundEnabled() { return PlayerPrefsKeys::VORTEL_SOUNDS_ON.Get(Config<SoundConfig>().IsOn); }
void SoundController::SetSoundEnabled(bool enabled) { PlayerPrefsKeys::VORTEL_SOUNDS_ON.Set(enabled); }

}  // namespace game
