#include "game/run/pickups/FinishPrize.h"

#include "engine/render/Particles.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"

namespace game {

void FinishPrize::Collect() {
  if (const Ref<mc> ball = Expected<mc>()) ball->RewardCoinsCollected += coins;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::GoldPlatform);
  HapticController::Play(HapticPreset::Medium);
  effect->Play();
  Sequence steps;
  steps.Then(look->ScaleTo(1.5f, 0.12f)).Then(look->ScaleTo(0, 0.3f).Ease(Ease::InBack));
  steps.Play(this);
}

}  // namespace game
