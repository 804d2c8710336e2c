#include "spare/run/AnimationFunctions.h"

#include "base/Event.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {

void AnimationFunctions::Deactivate() { Object().SetActive(false); }

// Uses an event, so that an exception in one receiver does not affect the other receivers.
void AnimationFunctions::SendAnimationMessageUpwards(const std::string& message) {
  Event<const std::string&> sent;
  for (Ref<Transform> place = Place(); place; place = place->Parent()) {
    for (const Ref<Component>& one : place->Object().FindAllBelow<Component>()) {
      auto* const receiver = dynamic_cast<AnimationMessageReceiver*>(one.Get());
      if (!receiver || &one->Object() != &place->Object()) continue;
      sent.Add(one.Get(), [receiver](const std::string& text) { receiver->OnAnimationMessage(text); });
    }
  }
  sent.Raise(message);
}

}  // namespace game
