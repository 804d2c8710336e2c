#include "game/tower/spare/AnimationFunctions.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {

void AnimationFunctions::Deactivate() { Object().SetActive(false); }

void AnimationFunctions::SendAnimationMessageUpwards(const std::string& message) {
  for (Ref<Transform> place = Place(); place; place = place ? place->Parent() : nullptr) {
    for (const Ref<Component>& one : place->Object().FindAllBelow<Component>()) {
      if (!one || !place || &one->Object() != &place->Object()) continue;
      if (auto* const receiver = dynamic_cast<AnimationMessageReceiver*>(one.Get())) {
        receiver->OnAnimationMessage(message);
      }
    }
  }
}

}  // namespace game
