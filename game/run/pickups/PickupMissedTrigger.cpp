#include "game/run/pickups/PickupMissedTrigger.h"

#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ball/mc.h"
#include "game/run/chestroom/ChestRoomABManager.h"
#include "game/run/lettersandwords/LetterCollectionManager.h"

namespace game {

void PickupMissedTrigger::OnFrame() {
  constexpr float missed = 12;  // distance below the pick-up from which the ball cannot return
  const Ref<mc> ball = mc::Instance();
  if (!ball || ball->Place().Position().y > Place().Position().y - missed) return;
  SetEnabled(false);
  if (currentPickupType == PickupType::ChestRoomKey) {
    if (const Ref<ChestRoomABManager> keys = Expected<ChestRoomABManager>()) keys->SpawnKey();
  } else if (currentPickupType == PickupType::Letter && FeatureManager::Config().LetterCollection) {
    if (const Ref<LetterCollectionManager> letters = Expected<LetterCollectionManager>()) letters->SpawnLetter();
  }
}

void Float(const Ref<Transform>& model) {
  if (!model) return;
  const Vec3 place = model->LocalPosition();
  model->MoveTo(place + Vec3::Up * 0.7f, 0.8f).Ease(Ease::InOutSine).BackAndForth(Tween::Forever).Play(model);
}

void FaceCamera(const Ref<Transform>& model) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !model) return;
  const Vec3 forward = camera->Place().Forward();
  model->SetRotation(Rotation::Looking(Vec3{forward.x, forward.y / 2, forward.z}));
}

}  // namespace game
