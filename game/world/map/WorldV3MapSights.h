#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/world/map/WorldV3MapIndicators.h"

namespace game {

// Draws the map of the world: the land, the marks on it, and the clouds over it. The scene implements this class.
class WorldV3MapSights : public Component {
 public:
  // ---- land ----
  enum class Land { Free, Own, Rival, Locked };
  virtual void Paint(const WorldV3CountryModel& country, Land land, const WorldV3PlayerModel* owner) = 0;
  virtual void FinishPainting() = 0;  // call after the last Paint
  // Raises one country and fills it with the player's colour, from 0 to 1; null: none. Stops `filling` of the previous
  // country.
  virtual void ShowFilling(const WorldV3CountryModel* country, float filled) = 0;
  virtual void SetFilling(float filled, float flash) = 0;
  Playback filling;
  virtual void GlowAround(const WorldV3ContinentModel* continent) = 0;  // null: fades out

  // ---- marks: each Add function creates a new mark over the country ----
  // Marks a country that the player can choose, and raises its land.
  virtual WorldV3AbstractCountryIndicatorView& AddPick(const WorldV3CountryModel& country,
                                                       const WorldV3PlayerModel* owner, int index) = 0;
  virtual void LiftPick(const WorldV3CountryModel& country) = 0;   // moves the mark of AddPick above the arriving ball
  virtual void EndChoice(const WorldV3CountryModel& country) = 0;  // lowers the land that AddPick has raised
  // `isLatest`: visible from any distance.
  virtual WorldV3OpponentProfileView& AddProfile(const WorldV3CountryModel& country, const WorldV3PlayerModel& rival,
                                                 bool isLatest) = 0;
  virtual WorldV3UpgradeIndicatorView& AddUpgrade(const WorldV3CountryModel& country) = 0;
  virtual WorldV3QuestIndicatorView& AddQuest(const WorldV3CountryModel& country) = 0;
  Event<const WorldV3CountryModel&> MarkClick;

  // ---- decoration ----
  virtual void ShowProgress(const WorldV3CountryModel& country, float progress) = 0;  // of the country being filled
  virtual void ShowFlag(const WorldV3CountryModel& country, bool isOpen) = 0;  // small; paler on closed continents
  virtual void ShowLock(const WorldV3ContinentModel* continent) = 0;  // on the next continent to open; null: none
  virtual void ClearMarks() = 0;
  virtual Ref<GameObject> CloseClouds() = 0;  // over everything, until the returned object is destroyed
};

}  // namespace game
