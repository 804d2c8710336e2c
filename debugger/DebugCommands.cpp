#include "debugger/DebugCommands.h"

#include "debugger/CheatsManager.h"
#include "game/flow/GameManager.h"
#include "game/save/CurrencyManager.h"
#include "game/tower/AutoPlayer.h"
#include "game/tower/ball/mc.h"

namespace debugger {

void DebugCommands::AddGold(int amount) { CurrencyManager::AddCurrency(amount); }
void DebugCommands::AutoPlay() {
  if (const auto player = AutoPlayer::Instance()) player->ToggleAutoPlay();
}
void DebugCommands::Skip() {
  if (const auto game = GameManager::Instance()) game->OnPlayClicked();  // a level that has not begun cannot end
  if (const auto ball = CheatsManager::Ball()) ball->Win(false, false);
}
void DebugCommands::UnlockLevels(int levelIndex) { CheatsManager::SetLevel(levelIndex); }

}  // namespace debugger
