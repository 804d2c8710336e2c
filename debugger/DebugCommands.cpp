#include "debugger/DebugCommands.h"

#include "base/Log.h"
#include "debugger/CheatsManager.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/MissionReviveScreen.h"
#include "game/run/tower/AutoPlayer.h"
#include "game/save/CurrencyManager.h"

namespace debugger {

void DebugCommands::AddGold(int amount) { CurrencyManager::AddCurrency(amount); }
void DebugCommands::AutoPlay() {
  const auto player = AutoPlayer::Instance();
  if (player && CheatsManager::Ball()) player->ToggleAutoPlay();
}

// Closes the offers to continue after a death, which would cover the win.
static void LeaveOffers() {
  const auto phases = First<FSMManager>();
  const auto revives = ReviveManager::Instance();
  if (phases && revives && phases->CurrentPhase == GamePhase::FAILURE) {
    revives->Hide();
    revives->TriggerRevive();
  }
  if (const auto lostMission = First<MissionReviveScreen>()) lostMission->RevivedByRV(true);
}

void DebugCommands::Skip() {
  const auto game = GameManager::Instance();
  const auto ball = CheatsManager::Ball();
  if (!game || !ball) return;
  game->OnPlayClicked();
  if (!game->playClicked) return LogWarning("The level cannot be won before it has started.");
  LeaveOffers();
  ball->Win(false, false);
}
void DebugCommands::UnlockLevels(int levelIndex) { CheatsManager::SetLevel(levelIndex); }

}  // namespace debugger
