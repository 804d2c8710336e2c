#pragma once
#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/GamePhase.h"

namespace game {
class MainMenuView;
class ReviveManager;

// The only place where the phase of the game changes.
class FSMManager : public SingletonMB<FSMManager> {
 public:
  // Raised with the previous and the new phase, while CurrentPhase is still the previous one.
  inline static Event<GamePhase, GamePhase> onGamePhaseChanged;
  inline static Event<> LifeGain, LifeRemoved, LifeUsed;
  // Raised when the run is over: won, left, or lost without another revive. May be raised several times. If the phone
  // ends the game before that, the next start gives back what was taken for the run.
  inline static Event<> RunOver;

  GamePhase CurrentPhase = GamePhase::MAIN_MENU;

  void ChangePhase(GamePhase phase, bool isBonus);  // `isBonus` has no effect in this game
  // Gives or removes one extra life. It lasts until the player needs it, or wins or leaves a level that has dangers.
  // The life is stored, since the player has watched a video for it, and the phone may end the game at any time. If
  // that happens after the life was used, but before the run has ended, the life comes back with the next start.
  void SetLife(bool value);
  void UseLife();
  static bool HasLife();
  static void EndRun();  // call when a lost run has no revive left, or the player declines it; raises RunOver

 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  void Enter(GamePhase phase);
  void DropUnspentLife();

  Ref<MainMenuView> mainMenuView_;
  Ref<ReviveManager> reviveManager_;
};

}  // namespace game
