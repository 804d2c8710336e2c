#include "game/flow/TouchToStart.h"

#include "engine/input/Pointer.h"
#include "game/flow/GameManager.h"
#include "game/flow/LoadingScreen.h"
#include "game/flow/SceneLoader.h"
#include "game/ui/navbar/NavBarManager.h"

namespace game {

bool TouchToStart::IsLevelHidden() {
  const Ref<GameManager> game = GameManager::Instance();
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  return !game || game->levelPreparing || (bar && bar->isInTransition()) || (scenes && scenes->IsInputBlocked()) ||
         First<LoadingScreen>();
}

void TouchToStart::OnFrame() {
  const Ref<GameManager> game = GameManager::Instance();
  if (!game) return;
  if (IsLevelHidden()) {
    early_ = Pointer::IsHeld();
  } else if (Pointer::WasPressed() || (early_ && Pointer::IsHeld())) {
    early_ = false;
    if (!Pointer::IsOverUi()) game->OnPlayClicked();
  } else {
    early_ = false;
  }
}

}  // namespace game
