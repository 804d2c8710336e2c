#pragma once
#include <optional>
#include <string>

#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The world map as levels and the saga map use it. Exists even before the player has reached the world map.
class IWorldMap : public SingletonMB<IWorldMap> {
 public:
  static bool IsReached();                           // true if it is switched on and the player has got that far
  static bool IsNew();                               // true from the level that leads there until it is announced
  static float GetActualProgress(float percentage);  // what a level adds to a country, in percent of the country

  Event<> OnAnimationComplete;  // a country has grown, and the home screen appears

  // ---- the home screen ----
  virtual void ShowHome() = 0;  // the buttons appear later if a full country is collected first
  virtual bool IsHomeVisible() const = 0;
  virtual void TakeInForgottenWin() = 0;                   // adds wins after which the player did not come home
  virtual void LeaveLevel() = 0;                           // he is back before it began: the next one is for no quest
  virtual void SetMainViewProgress(float percentage) = 0;  // a level has ended, so much of it was done: 0 to 100
  virtual void ShowWorldMapView() = 0;                     // the map of the world, to look around
  virtual bool IsWorldMap() const = 0;                     // true while the map of the world is shown

  // ---- in a level ----
  struct PlayedCountry {
    std::string continent, name;
    float progress = 0;  // of the country that the player fills: 0 to 1
  };
  virtual std::optional<PlayedCountry> CountryOfLevel() const = 0;
  virtual void StoreWin() = 0;  // call once for each won level: it fills the country when the player is at home
  virtual bool IsQuestBeingPlayedNow() const = 0;
  virtual bool IsQuestCompleted() const = 0;  // the task of this level
  virtual void LeaveQuestIfExpired() = 0;
};

}  // namespace game
