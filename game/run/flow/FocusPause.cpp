#include "game/run/flow/FocusPause.h"

#include "engine/input/Pointer.h"
#include "game/common/helpers/GamePause.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/SceneLoader.h"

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
