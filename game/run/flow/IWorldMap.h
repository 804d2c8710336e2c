#pragma once
#include <optional>
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// The world map as levels and the saga map use it. Exists even before the player has reached the world map.
class IWorldMap : public SingletonMB<IWorldMap>, public SurvivesLevelChange {
 public:
  static bool IsReached();  // true if the world map is switched on and the player has reached its first level
  // Set if the data of the world map is unusable. The game then goes on as if the world map were switched off, and what
  // the player has won there stays stored.
  inline static bool isBroken = false;
  static bool IsNew();           // true at the world map's first level, until the player has seen its announcement
  static bool IsAtFirstLevel();  // true if the player's highest level is the one that unlocks the world map

  // Raised when the home screen appears after a country has grown, or after the map of the world was open.
  Event<> OnAnimationComplete;

  // ---- the home screen ----
  // Shows the player's country with its buttons. If the country is full, lets the player choose the next one instead.
  virtual void ShowHome() = 0;
  virtual bool IsHomeVisible() const = 0;
  virtual void TakeInForgottenWin() = 0;  // call at home: adds levels that the country has not got yet
  virtual void LeaveLevel() = 0;          // call when the player leaves a level before it begins; a quest stays open
  // Shows on the home screen how the country grows by the last level and by the won levels. Call when the player
  // comes home. `percentage` is how much of the level was completed, 0 to 100.
  virtual void SetMainViewProgress(float percentage) = 0;
  virtual void ShowWorldMapView() = 0;  // opens the map of the world; won levels go on waiting
  // True while the map of the world is open, except while the player has to choose a country on it.
  virtual bool IsWorldMap() const = 0;

  // ---- in a level ----
  struct PlayedCountry {
    // During a quest, those of the quest's country. Otherwise those of the country that the player fills.
    std::string continent, name;
    float progress = 0;  // of the country that the player fills, also during a quest: 0 to 1
  };
  virtual std::optional<PlayedCountry> CountryOfLevel() const = 0;
  // Returns what the level adds to the country, in percent of the country. `percentage`: the completed part of the
  // level.
  virtual float GetActualProgress(float percentage) const = 0;
  // Call when the ball has fallen. `percentage` is how much of the level was completed. The country gets this part even
  // if the game ends before the player comes home. With 0, forgets it, since the ball was revived.
  virtual void StoreLoss(float percentage) = 0;
  virtual bool IsQuestBeingPlayedNow() const = 0;
  virtual bool IsQuestCompleted() const = 0;  // true if the quest's task was completed in this level
  virtual void LeaveQuestIfExpired() = 0;
};

}  // namespace game
