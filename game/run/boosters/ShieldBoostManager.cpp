#include "game/run/boosters/ShieldBoostManager.h"

#include "game/common/helpers/Expected.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/boosters/BoosterFlash.h"

namespace game {

void ShieldBoostManager::UseBooster() {
  if (fx) fx->Play();
  if (const Ref<mc> ball = Expected<mc>()) ball->Shield();
  HapticController::Play(HapticPreset::Medium);
}

}  // namespace game
