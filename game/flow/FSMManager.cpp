#include "game/flow/FSMManager.h"

#include "game/flow/MainMenuView.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/SuccessView.h"
#include "game/meta/saga/run/ReviveManager.h"
#include "game/tower/Base.h"
#include "game/tower/ball/mc.h"

namespace game {

void FSMManager::OnCreated() {
  m_MainMenuView = MainMenuView::Instance();
  m_SuccessView = SuccessView::Instance();
  _mReviveManager = ReviveManager::Instance();
}

void FSMManager::OnStart() {
  if (!SceneLoader::IsGameplayPrewarming()) ChangePhase(GamePhase::MAIN_MENU, false);
}

void FSMManager::ChangePhase(GamePhase phase, bool isBonus) {
  Enter(phase, isBonus);
  onGamePhaseChanged.Raise(CurrentPhase, phase);
  CurrentPhase = phase;
}

void FSMManager::Enter(GamePhase phase, bool isBonus) {
  switch (phase) {
    case GamePhase::MAIN_MENU:
      if (m_MainMenuView) m_MainMenuView->Show(Base::currentLevel() + 1);
      return;
    case GamePhase::GAME:
      if (m_MainMenuView) m_MainMenuView->Hide();
      return;
    case GamePhase::SUCCESS:
      SetLife(false);
      if (const Ref<mc> ball = mc::Instance()) ball->LevelFinishTracking(true);
      if (m_SuccessView) m_SuccessView->Show(isBonus);
      return;
    case GamePhase::FAILURE:
      if (_hasLife) {
        UseLife();
      } else if (_mReviveManager) {
        _mReviveManager->Show();
      }
      return;
    case GamePhase::END:
      if (CurrentPhase != GamePhase::MAIN_MENU) SetLife(false);  // who only looks around keeps it
      if (_mReviveManager) _mReviveManager->Hide();
      if (m_SuccessView) m_SuccessView->Hide();
      return;
    case GamePhase::BONUSEND:
      SetLife(false);
      return;
  }
}

void FSMManager::SetLife(bool value) {
  if (value == _hasLife) return;
  _hasLife = value;
  (value ? LifeGain : LifeRemoved).Raise();
}

void FSMManager::UseLife() {
  if (!_hasLife) return;
  _hasLife = false;
  LifeUsed.Raise();
}

}  // namespace game
