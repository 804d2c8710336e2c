#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class RaidController;
class VortelBase;
class VortelMasterCore;

// Decides which screen of the second mode is shown: the lobby, a round, the shop, the island or a rival's.
// CoreEventHandler hands the commands of the channel "CORE" to it.
class VortelMaster : public Component {
 public:
  // ---- placed by the author ----
  Ref<VortelMasterCore> core;
  Ref<VortelBase> base;
  Ref<RaidController> raidController;

  // "lobby", "ingame", "shop", "build", "attack" or "steal"; "ingame_resume_symbol_collect" as long as a round closes.
  std::string currentSubMenu;
  bool IsAtRest() const;  // in the lobby, with nothing open over it; a revenge leaves the mode as it was

  // ---- what is shown ----
  // "build" waits for the end of a running round. "ingame_resume" and "ingame_resume_steal" lead back from a rival,
  // "ingame_resume_symbol_collect" from the rewards of the symbol event. The lobby begins a round when it is asked for
  // twice.
  void SetMode(const std::string& key, float time);
  void Play();                              // without the energy for it, the shop opens
  void Revenge(const std::string& userID);  // costs nothing, and is always played without a bet
  void CheckStartPopups();                  // a new symbol event, then what rivals did
  void SetValue(const std::string& from, int value, int valueMultiplier);  // "steal": what it has brought

  // ---- handed on to the run ----
  void Pause(bool val);
  void Resume();
  void Reset();
  void ResetLost();
  void ResetPosition();
  void ToggleAutoPlay(bool val);
  void AfterIS(bool isAvailable, const std::string& key);  // the break for an advert is over

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStart() override;
  void OnSymbolEventStarted();
  void OnSymbolEventStep(int step);
  void OnSymbolEventEnded();
  Routine CountSeconds();
  Routine EndSymbolEvents();

  void ShowLobby(float time);
  void LeaveLobbyAfter(double seconds);
  void StayInLobby();
  void ShowRound(float time);
  void ShowShop(float time);
  void ShowBuild(float time);
  void ShowAttack();
  void ShowSteal();
  void ShowRival(bool isRevenge);
  void ResumeFromRival(float time, bool isSteal);
  void ResumeFromRevenge(float time);
  void ResumeFromSymbols(float time);
  void ShowRun(float time);
  bool ShowsNews();  // that were still to come; then no round begins yet
  void TeachInLobby();
  void ResumeTutorial();
  void ResumeAttackLessons();
  void ResumeStealLessons(bool isStealOwed);  // the cash of the lesson is still to come
  bool IsOwedRoundComing() const;             // as soon as the player has arrived; nothing else begins before it
  void ResumeOwedRound();

  bool isResumeChecked_ = false;                 // a lesson that was interrupted goes on
  int stealAmountActual_ = 0, stealAmount_ = 0;  // of the last steal, without and with the bet
  bool isNewSymbolEventStarting_ = false;
  Playback leavingLobby_;        // what comes by itself, once the player has seen what he has won
  bool isIslandWanted_ = false;  // by a tap during a round, which goes on first
  std::string userId_;           // of the rival, during a revenge
};

}  // namespace game
