#pragma once
#include <limits>

#include "game/common/Game.h"
#include "game/common/config/LevelType.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// Offers the scheduled bonus and boss levels, each before an ordinary level. If the player accepts such a level and
// gives it up, the offer comes again.
class ExoticLevelManager : public Component, public SurvivesLevelChange {
 public:
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::ExoticLevels; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;

  // ---- set in the scene ----
  bool showEvenWithSagaMap = false;                 // false: there are no offers
  Ref<GameObject> bonusLevelPopup, bossLevelPopup;  // placed in the scene; null if the offers are popups

  void CheckIfExoticLevelAvailable();  // offers the scheduled level, if any; LevelBreak may delay the offer

  // Callbacks of the offers.
  void PlayBonusClicked() { Play(LevelType::ASRM); }
  void PlayBossClicked() { Play(LevelType::BOSS); }
  void ContinueClicked();                          // continues with the ordinary level
  bool isBonusLevel = false, isBossLevel = false;  // what the player has chosen
  void StartRVLevel(bool success);                 // begins the chosen level; without `success`, begins nothing

  // Returns true if the next level has an offer that the player has not answered. After several refusals in a row, some
  // levels have none (see LevelBreak).
  static bool HasOffer();
  // Returns which level of this type is the last one that is scheduled before the level `level` of the path: 2 is the
  // third boss level, for example. `level` counts from 0, too. Also returns 0 if there is none.
  static int CalculateLevelIDFromLevelNumber(int level, LevelType type);

  // For home screens without a path. There, bonus and boss levels wait until the player chooses to play them.
  // CountWaiting counts the waiting levels of a type, SelectWaiting selects the first of them as the next level.
  // `onlyDeclined`: counts only levels whose offer was declined. If more than `mostWaiting` wait, the oldest ones are
  // dropped.
  inline static int mostWaiting = std::numeric_limits<int>::max();
  static int CountWaiting(LevelType type, bool onlyDeclined);
  static void SelectWaiting(LevelType type);

  // ---- for callers outside this game ----
  void ShowBonusLevelPopup() { Show(bonus); }  // does nothing if the player has answered for this level
  void ShowBossLevelPopup() { Show(boss); }
  // Shows the offer of a race again if an offer of this class has replaced it. Otherwise returns false.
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

  bool awaitsLevel_ = false;   // the offer waits until the level is loaded
  bool waitsForShop_ = false;  // the player has come to open the shop, and the offer waits
  bool racePopupStatusOnExoticPopup_ = false;
};

}  // namespace game
