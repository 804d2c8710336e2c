#include "game/run/flow/FocusPause.h"

#include "engine/input/Pointer.h"
#include "engine/platform/Autoplay.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/Objects.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

static bool IsInSecondMode() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  return scenes && scenes->IsInTower();
}

// True if the run should pause. False while the ball plays by itself, since the player may use another app beside the
// game.
static bool NeedsPlayer() {
  if (engine::Autoplay::isOn) return false;
  if (IsInSecondMode()) return !PlayerInfo::Instance().IsAutoPlayRequested;
  const Ref<FSMManager> phases = FSMManager::Instance();
  return phases && phases->CurrentPhase == GamePhase::GAME;
}

void FocusPause::OnFocus(bool focused) {
  if (!focused && NeedsPlayer()) GamePause::Hold(GamePause::Reason::Unfocused);
  if (focused && IsInSecondMode() && !(isInRound && isInRound())) Resume();
}

void FocusPause::OnFrame() {
  if (!GamePause::IsHeldBy(GamePause::Reason::Unfocused)) return;
  if (Pointer::WasPressed() || !NeedsPlayer()) return Resume();
  // An advert or the settings may pause the run, too. They show by themselves how to go on.
  Show(hint, GamePause::IsHeldOnlyBy(GamePause::Reason::Unfocused));
}

void FocusPause::Resume() {
  GamePause::Release(GamePause::Reason::Unfocused);
  Show(hint, false);
}

}  // namespace game
