#pragma once
#include "game/common/helpers/SingletonMB.h"
#include "game/home/races/RaceHost.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class RaceModePopupEnd;

// The race in the levels: offers it before a level, counts won levels, and gives the prize before the next level.
class RaceModeManager : public SingletonMB<RaceModeManager, RaceHost>, public SurvivesLevelChange {
 public:
  static constexpr const char *podiumPopup = GamePopupRequests::RacePodium,
                              *noPodiumPopup = GamePopupRequests::RaceNoPodium;
  // Null unless their popups are open. Set them only in a scene without these popups.
  Ref<RaceModePopupEnd> endPopupPodium, endPopupNoPodium;

  void CheckForPopup();      // offers a race if one is due and nothing covers the level
  void LevelWon() override;  // counts a won level, and stores the race together with the level
  bool TryHandleLevelWin();  // for LevelWon, which counts each level once: true only at the first call in a level
  static bool HasSavedRace() { return Race::IsInProgress() || Race::IsOver(); }

  void HidePopup(bool lockIt);  // hides the offer of a race; `lockIt`: offers none until the next level

  // Pays `coins` as the prize of the race. Returns false if the prize was already paid. `doubled` is for analytics
  // only.
  bool TryClaimResultReward(int coins, bool doubled);
  void CloseEndPopup();

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::Race; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override;
  void CompleteLevelPreparation() override;

 private:
  void OnStart() override;
  void OnDestroyed() override { HoldRace(); }
  void OnRacerWonLevel(int racer) override;
  int CurrentLevel() const override;
  bool IsBetweenLevels() const override { return !isInLevel_; }
  void OnOfferClosed() override { Race::Refuse(CurrentLevel()); }

  void OnMissionTabStatusChanged(bool isOpen);
  void CheckForRace();
  void GoOnWithRace();
  void ShowEndPopup();
  void HideResults(bool showsBar);
  void GoOnAfterRevive();
  void ReadRaceAnew();
  void RunInLevel();

  bool isInLevel_ = false, levelWinHandled_ = false, lockPopup_ = false;
};

}  // namespace game
