#include "game/services/FocusPause.h"

#include "engine/input/Pointer.h"
#include "game/flow/FSMManager.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/GamePause.h"
#include "game/master/data/PlayerInfo.h"

namespace game {

// True if the run should pause. In the second mode, false while the ball plays by itself, since the player may use
// another app beside the game.
static bool NeedsPlayer() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  const Ref<FSMManager> phases = FSMManager::Instance();
  if (scenes && scenes->IsInTower()) return !PlayerInfo::Instance().IsAutoPlayRequested;
  return phases && phases->CurrentPhase == GamePhase::GAME;
}

void FocusPause::OnFocus(bool focused) {
  if (focused) return GamePause::Release(GamePause::Reason::Unfocused);
  if (NeedsPlayer()) GamePause::Hold(GamePause::Reason::Unfocused);
}

void FocusPause::OnFrame() {
  if (Pointer::WasPressed()) GamePause::Release(GamePause::Reason::Unfocused);
}

}  // namespace game
