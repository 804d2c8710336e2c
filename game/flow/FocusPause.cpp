#include "game/flow/FocusPause.h"

#include "game/flow/FSMManager.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/GamePause.h"

namespace game {

static bool IsRunUnderWay() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  const Ref<FSMManager> phases = FSMManager::Instance();
  return (scenes && scenes->IsInTower()) || (phases && phases->CurrentPhase == GamePhase::GAME);
}

void FocusPause::OnFocus(bool focused) {
  if (focused) return GamePause::Release(GamePause::Reason::Unfocused);
  if (IsRunUnderWay()) GamePause::Hold(GamePause::Reason::Unfocused);
}

}  // namespace game
