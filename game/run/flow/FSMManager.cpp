#include "game/run/flow/FSMManager.h"

#include "engine/platform/Preferences.h"
#include "game/common/config/LevelType.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/MainMenuView.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"

namespace game {
constexpr const char* lifeKey = "ExtraLife";
constexpr const char* usedInRunKey = "ExtraLifeInRun";  // a life was used in a run that has not ended yet

void FSMManager::OnCreated() {
  mainMenuView_ = MainMenuView::Instance();
  reviveManager_ = ReviveManager::Instance();
}

void FSMManager::OnStart() {
  // The phone has ended the game during the run in which the life was used: the level begins again, with the life.
  if (engine::Preferences::Has(usedInRunKey)) {
    engine::Preferences::Delete(usedInRunKey);
    SetLife(true);
  }
  if (!SceneLoader::IsGameplayPrewarming()) ChangePhase(GamePhase::MAIN_MENU, false);
}

void FSMManager::ChangePhase(GamePhase phase, bool) {
  const GamePhase previous = CurrentPhase;  // Enter may already cause the next change of phase
  Enter(phase);
  onGamePhaseChanged.Raise(previous, phase);
  CurrentPhase = phase;
}

void FSMManager::Enter(GamePhase phase) {
  if (phase != GamePhase::GAME && phase != GamePhase::FAILURE) EndRun();
  switch (phase) {
    case GamePhase::MAIN_MENU:
      if (mainMenuView_) mainMenuView_->Show(Base::levelNumber());
      return;
    case GamePhase::GAME:
      if (mainMenuView_) mainMenuView_->Hide();
      return;
    case GamePhase::FAILURE:
      if (HasLife()) {
        UseLife();
      } else if (reviveManager_) {
        reviveManager_->Show();
      }
      return;
    case GamePhase::END:
      if (CurrentPhase != GamePhase::MAIN_MENU) DropUnspentLife();  // a player who leaves before the run keeps the life
      if (reviveManager_) reviveManager_->Hide();
      return;
    case GamePhase::SUCCESS:
    case GamePhase::BONUSEND:
      DropUnspentLife();
      return;
  }
}

void FSMManager::EndRun() {
  engine::Preferences::Delete(usedInRunKey);
  RunOver.Raise();
}

// Call at the end of a level. Bonus levels have no dangers, so the life stays for the level after them.
void FSMManager::DropUnspentLife() {
  if (LevelManager::CurrentType() != LevelType::ASRM) SetLife(false);
}

bool FSMManager::HasLife() { return engine::Preferences::Has(lifeKey); }

void FSMManager::SetLife(bool value) {
  if (value == HasLife()) return;
  value ? engine::Preferences::Set(lifeKey, 1) : engine::Preferences::Delete(lifeKey);
  (value ? LifeGain : LifeRemoved).Raise();
}

void FSMManager::UseLife() {
  if (!HasLife()) return;
  engine::Preferences::Delete(lifeKey);
  engine::Preferences::Set(usedInRunKey, 1);
  LifeUsed.Raise();
}

}  // namespace game
