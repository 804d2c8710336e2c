#pragma once
#include "game/Game.h"
#include "game/config/LevelType.h"
#include "game/flow/SurvivesLevelChange.h"

namespace game {

// Offers a bonus or boss level before an ordinary one, as scheduled, each once.
class ExoticLevelManager : public Component, public SurvivesLevelChange {
 public:
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::ExoticLevels; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;

  // ---- set in the scene ----
  bool showEvenWithSagaMap = false;                 // off: there are no offers
  bool waitsAfterLongBreak = false;                 // true: after a long LevelBreak, the offer comes one level later
  Ref<GameObject> bonusLevelPopup, bossLevelPopup;  // the offers of a scene without popups for them

  void CheckIfExoticLevelAvailable();  // offers the scheduled level, if there is one

  // Callbacks of the offers.
  void PlayBonusClicked() { Play(LevelType::ASRM); }
  void PlayBossClicked() { Play(LevelType::BOSS); }
  void ContinueClicked();                          // continues with the ordinary level
  bool isBonusLevel = false, isBossLevel = false;  // what the player has chosen
  void StartRVLevel(bool success);                 // begins the chosen level; without success the ordinary level stays

  static bool HasOffer();                                                 // true if the next level has an offer
  static int CalculateLevelIDFromLevelNumber(int level, LevelType type);  // index of the latest one, from 0

  // For home screens without a path: CountWaiting counts the waiting levels of a type, SelectWaiting selects the first
  // one as the next level. `onlyDeclined`: only levels whose offer was declined.
  static int CountWaiting(LevelType type, bool onlyDeclined);
  static void SelectWaiting(LevelType type);

  // ---- for callers outside this game ----
  void ShowBonusLevelPopup() { Show(bonus); }  // does nothing if the player has answered for this level
  void ShowBossLevelPopup() { Show(boss); }
  // Shows the offer of a race again if an offer of the scene has hidden it. Returns false if no race was offered.
  bool CheckIfRacePopupShouldBeShown();
  void StartRV() { StartRVLevel(true); }

 protected:
  void OnStart() override;

 private:
  struct Offer;  // what differs between bonus and boss levels
  static const Offer bonus, boss;
  static const Offer& Of(LevelType type);

  void Show(const Offer& offer);
  void ShowPlaced(GameObject& view);
  bool IsShowing(const Offer& offer) const;
  void Hide(const Offer& offer);
  void Play(LevelType type);

  bool awaitsLevel_ = false;   // offers follow when the level is loaded
  bool waitsForShop_ = false;  // the player came to open the shop; the offer follows
  bool racePopupStatusOnExoticPopup_ = false;
};

}  // namespace game
