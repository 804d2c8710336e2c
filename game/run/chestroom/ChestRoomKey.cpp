#include "game/run/chestroom/ChestRoomKey.h"

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/chestroom/ChestRoomABManager.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/pickups/PickupMissedTrigger.h"
#include "game/run/tower/Base.h"

namespace game {

void ChestRoomKey::OnStart() { Float(model); }
void ChestRoomKey::OnLateFrame() { FaceCamera(model); }

void ChestRoomKey::Collect() {
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Collect);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  if (const Ref<ChestRoomKeysManager> keys = Expected<ChestRoomKeysManager>()) {
    keys->ComputeKeyCollected(Base::currentLevel());
    const char* const name = Constants::Tracking::ChestRoom::c_KEYCOLLECT_ID;
    VortelAnalyticsManager::Track(name, {{name, keys->CurrentKeys()}});
  }
  if (const Ref<ChestRoomABManager> spots = Expected<ChestRoomABManager>()) spots->HideRibbon();
  EndSearch(*this);
  if (pickFX) pickFX->Play();
  if (model) CallAfter(this, Seconds(0.2), [this] { model->Object().SetActive(false); });
  CallAfter(this, Seconds(1), [this] { Object().Destroy(); });
}

}  // namespace game
