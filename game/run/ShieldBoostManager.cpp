#include "game/run/ShieldBoostManager.h"

#include "game/kits/HapticController.h"
#include "game/run/BoosterFlash.h"
#include "game/tower/ball/mc.h"

namespace game {

void ShieldBoostManager::UseBooster() {
  if (fx) fx->Play();
  if (const Ref<mc> ball = mc::Instance()) ball->Shield();
  HapticController::Play(HapticPreset::Medium);
}

}  // namespace game
