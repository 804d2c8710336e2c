#pragma once
#include "game/common/helpers/SingletonMB.h"
#include "game/home/races/RaceHost.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// The race in the levels: offers it before a level, counts won levels, and gives the prize before the next level.
class RaceModeManager : public SingletonMB<RaceModeManager, RaceHost>, public SurvivesLevelChange {
 public:
  void CheckForPopup();      // offers a race if one is due and nothing covers the level
  void LevelWon() override;  // counts a won level, and stores the race together with the level
  bool TryHandleLevelWin();  // for LevelWon, which counts each level once: true only at the first call in a level
  static bool HasSavedRace() { return Race::IsInProgress() || Race::IsOver(); }

  void HidePopup(bool lockIt);  // hides the offer of a race; `lockIt`: offers none until the next level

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
  void GoOnAfterRevive();
  void ReadRaceAnew();
  void RunInLevel();

  bool isInLevel_ = false, levelWinHandled_ = false, lockPopup_ = false;
};

}  // namespace game
