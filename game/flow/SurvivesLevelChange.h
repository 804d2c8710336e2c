#pragma once

namespace game {

// Who hears of a level change first. Between the managers lie the steps of the core.
enum class LevelChangeOrder {
  Level,  // core: the next level is known
  Missions,
  Endless,
  Interface,  // core
  SingularMissions,
  Tower,  // core: the level is built
  Boosters,
  ChestRoomKeys,
  Letters,
  GameplayEntry,
  Race,  // is suspended before all others, and prepared as soon as the tower is built
  ExoticLevels,
  TrophyRoad,
  ChestRoom,
  Others,
};

// For managers that live on while the gameplay scene serves level after level. A component that derives from it hears
// of each change by being there: in the gameplay scene also while it sleeps, elsewhere while it is awake. In a new
// scene nobody calls: do in OnStart what PrepareForNewLevel and CompleteLevelPreparation do here.
class SurvivesLevelChange {
 public:
  virtual LevelChangeOrder OrderAtLevelChange() const { return LevelChangeOrder::Others; }
  virtual bool RequiresColdReload() const { return false; }  // true: the next level needs a new scene

  // In this order.
  virtual void SuspendForLevelTransition() {}   // end what is pending: routines, delayed calls, popups
  virtual void PrepareForNewLevel() {}          // be as in a new scene, for the level that is chosen now
  virtual void ResumeAfterLevelTransition() {}  // work in each frame again
  virtual void CompleteLevelPreparation() {}    // the level is there and the player sees it; only for who is awake

 protected:
  ~SurvivesLevelChange() = default;
};

}  // namespace game
