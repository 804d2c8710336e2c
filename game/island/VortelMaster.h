#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class RaidController;
class VortelBase;
class VortelMasterCore;

// Decides which screen of the second mode is shown: the lobby, a round, the shop, the player's island or a rival's
// island. CoreEventHandler passes on the commands of the channel "CORE".
class VortelMaster : public Component {
 public:
  // ---- set in the scene ----
  Ref<VortelMasterCore> core;
  Ref<VortelBase> base;
  Ref<RaidController> raidController;

  // The current screen: "lobby", "ingame", "shop", "build", "attack" or "steal". After the player has collected symbols
  // of the symbol event, "ingame_resume_symbol_collect" in place of "ingame".
  std::string currentSubMenu;
  bool IsAtRest() const;  // true in the lobby, except during news and revenges

  // ---- screens ----
  // Shows the screen `key` (see currentSubMenu), and slides to it within `time` seconds. "build" and "shop" wait for
  // the end of a running round. "ingame_resume" and "ingame_resume_steal" return from a rival,
  // "ingame_resume_symbol_collect" from the rewards of the symbol event. Setting "lobby" again while the lobby is shown
  // begins a round.
  void SetMode(const std::string& key, float time);
  void Play();                              // opens the shop if there is too little energy
  void Revenge(const std::string& userID);  // costs no energy, and ignores the bet (BetMultiplier)
  void CheckStartPopups();                  // shows the news: a new symbol event, then raids on the island
  // Stores the cash of a steal, before (`value`) and after (`valueMultiplier`) it is multiplied by the bet. `from` is
  // "steal".
  void SetValue(const std::string& from, int value, int valueMultiplier);

  // ---- passed on to the run ----
  void Pause(bool val);
  void Resume();
  void Reset();
  void ResetLost();
  void ResetPosition();
  void ToggleAutoPlay(bool val);
  // Call after the interstitial that follows a round. `key`: "AFTER_LUCK_DISK" after a won round, "CORE_FAIL" after a
  // lost one. Prepares the next round. `isAvailable` has no effect.
  void AfterIS(bool isAvailable, const std::string& key);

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
  bool ShowsNews();  // opens pending news; if true, no round may begin
  void TeachInLobby();
  void ResumeTutorial();
  void ResumeAttackLessons();
  void ResumeStealLessons(bool isStealOwed);  // `isStealOwed`: the lesson's cash is not paid yet
  bool IsOwedRoundComing() const;  // true if an unfinished round continues next; nothing else may begin before it
  void ResumeOwedRound();

  bool isResumeChecked_ = false;                 // ResumeTutorial has continued interrupted lessons and rounds
  int stealAmountActual_ = 0, stealAmount_ = 0;  // cash of the last steal, before and after the bet
  bool isNewSymbolEventStarting_ = false;
  Playback leavingLobby_;   // delay before the next automatic step, so that the player sees the reward
  std::string wantedMode_;  // "shop" or "build", requested during a round, which ends first
  std::string userId_;      // the rival of a running revenge
};

}  // namespace game
