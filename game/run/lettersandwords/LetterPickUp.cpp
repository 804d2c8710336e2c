#include "game/run/lettersandwords/LetterPickUp.h"

#include "engine/render/LetterMesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/run/lettersandwords/LetterCollectionManager.h"
#include "game/run/pickups/PickupMissedTrigger.h"
#include "game/run/tower/Base.h"

namespace game {

void LetterPickUp::OnStart() {
  if (!model) model = letterPosition->Place();
  Float(model);
}
void LetterPickUp::OnLateFrame() { FaceCamera(model); }
void LetterPickUp::SetLetter(const std::string& letter) { letterPosition->SetMesh(LetterMesh(letter)); }

void LetterPickUp::Collect() {
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Collect);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  if (const Ref<LetterCollectionController> words = Expected<LetterCollectionController>()) {
    words->LetterCollected(Base::currentLevel());
  }
  if (const Ref<LetterCollectionManager> letters = Expected<LetterCollectionManager>()) {
    letters->SetLastLevelCollected();
  }
  EndSearch(*this);
  if (pickFX) pickFX->Play();
  model->ScaleTo(0, 0.2f).Ease(Ease::InBack).Play(this);
  CallAfter(this, Seconds(1), [this] { Object().Destroy(); });
}

}  // namespace game
