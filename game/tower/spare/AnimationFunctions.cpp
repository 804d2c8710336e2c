#include "game/tower/spare/AnimationFunctions.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {

void AnimationFunctions::Deactivate() { Object().SetActive(false); }

void AnimationFunctions::SendAnimationMessageUpwards(const std::string& message) {
  for (Ref<Transform> place = Place(); place; place = place ? place->Parent() : nullptr) {
    if (const auto receiver = place->Get<AnimationMessageReceiver>()) receiver->OnAnimationMessage(message);
  }
}

}  // namespace game
