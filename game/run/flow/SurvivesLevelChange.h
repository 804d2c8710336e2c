#pragma once

namespace game {

// The order in which managers are called at a level change. Entries marked "core" are steps of the scene itself.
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
  Race,  // suspended before all others, and prepared as soon as the tower is built
  ExoticLevels,
  TrophyRoad,
  ChestRoom,
  Others,
};

// Base class of managers that stay alive while one gameplay scene plays level after level. They are called at each
// change without subscribing: in the gameplay scene even if inactive, in other scenes only if active. Loading a scene
// calls none of these functions: OnStart must do the work of PrepareForNewLevel and, unless
// SceneLoader::IsGameplayPrewarming() returns true, that of CompleteLevelPreparation.
class SurvivesLevelChange {
 public:
  virtual LevelChangeOrder OrderAtLevelChange() const { return LevelChangeOrder::Others; }
  virtual bool RequiresColdReload() const { return false; }  // true: the next level needs a newly loaded scene

  // Called in this order: each function for all managers, then the next function.
  virtual void SuspendForLevelTransition() {}   // end pending work: routines, delayed calls, popups
  virtual void PrepareForNewLevel() {}          // restore the state of a new scene, for the level that is chosen now
  virtual void ResumeAfterLevelTransition() {}  // continue work that happens in each frame
  virtual void CompleteLevelPreparation() {}    // the level is complete and visible; called only for active components

  // The end of a level, also only for active components.
  virtual void LevelWon() {}   // once for each win, as soon as it is certain: store at once what it brings
  virtual void WinScored() {}  // after LevelWon: the final score of the win is known

 protected:
  ~SurvivesLevelChange() = default;
};

}  // namespace game
