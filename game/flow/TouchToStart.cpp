#include "game/flow/TouchToStart.h"

#include "engine/input/Pointer.h"
#include "game/flow/GameManager.h"

namespace game {

void TouchToStart::OnFrame() {
  if (!Pointer::WasPressed() || Pointer::IsOverUi()) return;
  if (const Ref<GameManager> game = GameManager::Instance()) game->OnPlayClicked();
}

}  // namespace game
