/*
 * Shows the one object among three that fits the state of a level, and plays a short squash when
 * the level is pressed.
 */
#include "game/home/sagamap/SagaMapLevelObjectTop.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

void SagaMapLevelObjectTop::ChangeTop(ESagaMapObjectState state) {
  // Relies on Selected being the first and Unlocked the last of the three states in the
  // enumeration; another value leaves the top as it is.
  if (state < ESagaMapObjectState::Selected || state > ESagaMapObjectState::Unlocked) return;
  const std::pair<const Ref<GameObject>&, ESagaMapObjectState> tops[] = {
      {selected, ESagaMapObjectState::Selected},
      {locked, ESagaMapObjectState::Locked},
      {unlocked, ESagaMapObjectState::Unlocked},
  };
  for (const auto& [top, its] : tops) {
    if (top) top->SetActive(its == state);
  }
}

// Widens the top for a moment, like a cushion that is pressed.
void SagaMapLevelObjectTop::Press() {
  if (!selected) return;
  Transform& top = selected->Place();
  // A press during the last one would otherwise leave two animations pulling at the same scale.
  StopTweens(top);
  Sequence()
      .Then(StretchTo(top, {1.12f, 1, 1.12f}, 0.05f))
      .Then(StretchTo(top, {1, 1, 1}, 0.25f).Ease(Ease::OutBack, 3))
      .Play(top);
}

}  // namespace game
