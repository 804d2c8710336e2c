#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/meta/worldmap/map/WorldV3MapIndicators.h"

namespace game {

// What the author builds of the map of the world: its land, and templates for what stands on it. WorldV3CountryView and
// WorldV3MapView say when.
class WorldV3MapSights : public Component {
 public:
  // ---- the land ----
  enum class Land { Free, Own, Rival, Locked };
  virtual void Paint(const WorldV3CountryModel& country, Land land, const WorldV3PlayerModel* owner) = 0;
  virtual void FinishPainting() = 0;
  // Lifts one country out of the others and fills it with the player's colour, from 0 to 1; null: none.
  // Ends `filling` of the one before.
  virtual void ShowFilling(const WorldV3CountryModel* country, float filled) = 0;
  virtual void SetFilling(float filled, float flash) = 0;
  Playback filling;
  virtual void GlowAround(const WorldV3ContinentModel* continent) = 0;  // null: it fades

  // ---- what stands on it: each gives a new one, over its country ----
  virtual WorldV3AbstractCountryIndicatorView& AddPick(const WorldV3CountryModel& country,
                                                       const WorldV3PlayerModel* owner, int index) = 0;
  virtual void LiftPick(const WorldV3CountryModel& country) = 0;   // the ball comes to its place
  virtual void EndChoice(const WorldV3CountryModel& country) = 0;  // its land sinks back
  // `isLatest`: seen from everywhere.
  virtual WorldV3OpponentProfileView& AddProfile(const WorldV3CountryModel& country, const WorldV3PlayerModel& rival,
                                                 bool isLatest) = 0;
  virtual WorldV3UpgradeIndicatorView& AddUpgrade(const WorldV3CountryModel& country) = 0;
  virtual WorldV3QuestIndicatorView& AddQuest(const WorldV3CountryModel& country) = 0;
  Event<const WorldV3CountryModel&> MarkClick;

  // ---- what is only seen ----
  virtual void ShowProgress(const WorldV3CountryModel& country, float progress) = 0;  // of the one that is being filled
  virtual void ShowFlag(const WorldV3CountryModel& country, bool isOpen) = 0;  // small; paler on closed continents
  virtual void ShowLock(const WorldV3ContinentModel* continent) = 0;           // on the next one to open; null: none
  virtual void ClearMarks() = 0;
  virtual Ref<GameObject> CloseClouds() = 0;  // over everything; they stay until the object is destroyed
};

}  // namespace game
