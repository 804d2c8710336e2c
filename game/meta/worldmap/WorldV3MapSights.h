#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {
struct WorldV3CountryModel;
struct WorldV3PlayerModel;
struct WorldV3ContinentModel;

// What is seen on the map of the world. The author builds it; WorldV3MapView says what it shows.
class WorldV3MapSights : public Component {
 public:
  // ---- the land ----
  enum class Land { Free, Own, Rival, Locked };
  virtual void Paint(const WorldV3CountryModel& country, Land land, const WorldV3PlayerModel* owner) = 0;
  virtual void FinishPainting() = 0;
  // Lifts one country out of the others and fills it with the player's colour, from 0 to 1; null: none.
  virtual void ShowFilling(const WorldV3CountryModel* country, float filled) = 0;
  virtual void SetFilling(float filled, float flash) = 0;
  virtual void Celebrate(const WorldV3CountryModel& country) = 0;

  // ---- what stands on it ----
  virtual void ShowOwn(const WorldV3CountryModel& country, bool popsUp) = 0;  // the flag, which leads to its upgrades
  virtual void Highlight(const WorldV3CountryModel* own) = 0;                 // null: none
  // Of the country that is being filled; `hasCrown`: nobody has more countries than the player.
  virtual void ShowProgress(const WorldV3CountryModel& country, float progress, bool hasCrown) = 0;
  // `isLast`: of those that he has here, he took it last.
  virtual void ShowRival(const WorldV3CountryModel& country, const WorldV3PlayerModel& rival, bool isLast) = 0;
  virtual void ShowFlag(const WorldV3CountryModel& country, bool isOpen) = 0;  // small; paler on closed continents
  virtual void ShowPick(const WorldV3CountryModel& country, const WorldV3PlayerModel* owner, int index) = 0;
  virtual void HidePick(const WorldV3CountryModel& country) = 0;
  virtual void ShowQuest(const WorldV3CountryModel& country) = 0;
  virtual void ClearMarks() = 0;
  Event<const WorldV3CountryModel&> MarkClick;
  virtual void PutBall(const WorldV3CountryModel& country) = 0;
  virtual void HopTo(const WorldV3CountryModel& country) = 0;

  // ---- over it ----
  virtual void ShowControls(bool isShown) = 0;
  enum class Bubbles { None, Ball, All };
  virtual void ShowBubbles(Bubbles shown) = 0;  // that point to the ball and the quest when they are not seen
  Event<Vec2> BubbleClick;                      // the place that it pointed to
  virtual void ShowChoiceBanner(bool isShown) = 0;
  virtual Ref<GameObject> CloseClouds() = 0;  // they stay until the object is destroyed

  // ---- the next continent, and how many countries it takes; null: all are open ----
  virtual void ShowContinent(const WorldV3ContinentModel* next, int current, int target) = 0;
  virtual void ToggleContinent(bool isShown) = 0;                                   // slides it in or out
  virtual Wait CountNewCountry(const WorldV3CountryModel& country, int count) = 0;  // its flag flies there
  virtual Wait CompleteContinent() = 0;
  virtual void GlowAround(const WorldV3ContinentModel* continent) = 0;             // null: it fades
  virtual void ShowContinentUnlocked(const WorldV3ContinentModel* continent) = 0;  // null: that is over
};

}  // namespace game
