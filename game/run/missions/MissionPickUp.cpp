#include "game/run/missions/MissionPickUp.h"

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/missions/MissionLevelScreenManager.h"

namespace game {
constexpr float higherEachTime = 0.01f;

void MissionPickUp::Collect() {
  int count = 0;
  if (const auto mission = Expected<MissionLevelScreenManager>()) {
    mission->AddCollectibleToProgressionAndCheckCompletion();
    count = mission->GetCurrentCollectibleCount();
  }
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Collect, 1 + higherEachTime * static_cast<float>(count));
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  if (fx) fx->Play();
  if (container) container->ScaleTo(0, 0.2f).Ease(Ease::InBack).Play(this);
  CallAfter(this, Seconds(1), [this] { Object().Destroy(); });
}

}  // namespace game
