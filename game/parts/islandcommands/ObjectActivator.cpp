#include "game/parts/islandcommands/ObjectActivator.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void ObjectActivator::SetState(const std::string& name) {
  for (const State& state : states) {
    if (state.name != name || !state.target) continue;
    GameObject& target = *state.target;
    const auto play = [&](const Tween& tween) { tween.Ease(state.easing).Play(target); };
    if (state.color) {
      if (const Ref<Picture> picture = target.Get<Picture>()) {
        picture->SetTint(picture->Color());  // colours a sprite, too
        play(picture->ColorTo(*state.color, state.duration));
      }
      if (const Ref<Label> label = target.Get<Label>()) play(label->ColorTo(*state.color, state.duration));
    }
    if (state.scale) play(target.Place().ScaleTo(*state.scale, state.duration));
    const Ref<Rect> area = target.Get<Rect>();
    if (state.position && area) play(area->MoveTo(*state.position, state.duration));
    if (state.isVisible) target.SetActive(*state.isVisible);
    const Ref<Button> button = target.Get<Button>();
    if (state.isEnabled && button) button->SetInteractable(*state.isEnabled);
  }
}

}  // namespace game
