#pragma once
#include "game/Game.h"
#include "game/config/LevelType.h"
#include "game/flow/SurvivesLevelChange.h"

namespace game {

// Offers a bonus or boss level before an ordinary one, as the schedule says; each offer once.
class ExoticLevelManager : public Component, public SurvivesLevelChange {
 public:
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::ExoticLevels; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;

  // ---- placed by the author ----
  bool showEvenWithSagaMap = false;                 // off: there are no offers
  bool waitsAfterLongBreak = false;                 // the offer comes one level later then: see LevelBreak
  Ref<GameObject> bonusLevelPopup, bossLevelPopup;  // the offers of a scene without popups for them

  void CheckIfExoticLevelAvailable();          // and offer it
  void ShowBonusLevelPopup() { Show(bonus); }  // unless the player has answered for this level
  void ShowBossLevelPopup() { Show(boss); }

  // For the buttons of the offers.
  void PlayBonusClicked() { Play(LevelType::ASRM); }
  void PlayBossClicked() { Play(LevelType::BOSS); }
  void ContinueClicked();                          // with the ordinary level
  bool isBonusLevel = false, isBossLevel = false;  // what he has chosen
  void StartRV() { StartRVLevel(true); }
  void StartRVLevel(bool success);  // begins it; without success the ordinary level stays
  // The offer of a race that made room for one of the scene's own comes back. False: there was none.
  bool CheckIfRacePopupShouldBeShown();

  static bool HasOffer();                                                 // for the level that comes next
  static int CalculateLevelIDFromLevelNumber(int level, LevelType type);  // which of its kind the latest one is, from 0

  // For home screens without a path: how many wait for the player, and the first of them in place of the next level.
  // `onlyDeclined`: not before he has declined the offer that comes with the level.
  static int CountWaiting(LevelType type, bool onlyDeclined);
  static void SelectWaiting(LevelType type);

 protected:
  void OnStart() override;

 private:
  struct Offer;  // what differs between the two
  static const Offer bonus, boss;
  static const Offer& Of(LevelType type);

  void Show(const Offer& offer);
  void ShowPlaced(GameObject& view);
  bool IsShowing(const Offer& offer) const;
  void Hide(const Offer& offer);
  void Play(LevelType type);

  bool awaitsLevel_ = false;   // its offers come once it is there
  bool waitsForShop_ = false;  // which the player came for; the offer follows
  bool racePopupStatusOnExoticPopup_ = false;
};

}  // namespace game
