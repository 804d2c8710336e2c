#include "game/meta/saga/map/SagaMapLevelObjectTop.h"

#include "engine/scene/GameObject.h"

namespace game {

void SagaMapLevelObjectTop::ChangeTop(ESagaMapObjectState state) {
  const std::pair<const Ref<GameObject>&, ESagaMapObjectState> tops[] = {
      {_selected, ESagaMapObjectState::Selected},
      {_locked, ESagaMapObjectState::Locked},
      {_unlocked, ESagaMapObjectState::Unlocked},
  };
  for (const auto& [top, its] : tops) {
    if (top) top->SetActive(its == state);
  }
}

}  // namespace game
