#pragma once
#include "game/Game.h"
#include "game/meta/worldmap/map/WorldV3MapSights.h"
#include "game/meta/worldmap/map/WorldV3Outlines.h"

namespace game {

// One country on the map of the world: its look, and what stands on it. WorldV3MapView has one for each.
class WorldV3CountryView {
 public:
  WorldV3CountryView(const WorldV3CountryModel& country, WorldV3MapSights& sights)
      : countryModel_(country), sights_(sights) {}

  const WorldV3CountryModel& CountryModel() const { return countryModel_; }
  const WorldV3PlayerModel* Owner() const { return owner_; }  // null: nobody
  WorldV3Outlines::Box Bounds() const;                        // of its main land, on the map
  Vec3 GetCenterPosition() const;
  void SetObjectPositionToCenter(Transform& object) const;  // as far from the map as what it lies in

  // ---- its look; after changes call WorldV3MapSights::FinishPainting ----
  void SetOwner(const WorldV3PlayerModel* player);
  void SetLockedAsContinent(bool isLocked);
  bool IsLockedAsContinent() const { return isLockedAsContinent_; }
  void UpdateView();
  void PrepareFillAnimation();                   // of the player's colour, from the left
  Wait PlayFillAnimation(float from, float to);  // ends when it flashes

  // ---- what stands on it ----
  void SetProfilePictureEnabled(bool isEnabled);  // the rival's; a choice has it already
  void ShowPickIndicator(int index);              // a choice; the others come before it
  void HidePickIndicator();
  void ShowUpgradeIndicator(const WorldV3CountryUpgradeModel& upgradeModel);  // on the player's
  void SetUpgradeIndicatorVisible(bool isVisible, bool instantly);
  void SetHighlighted(bool isHighlighted);
  Ref<WorldV3QuestIndicatorView> ShowQuestIndicator(const WorldV3ActiveQuestModel& quest);
  void Clear();  // nothing stands there, and nobody has it

 private:
  bool IsLatest() const;  // of those that its owner has, and that are seen

  const WorldV3CountryModel& countryModel_;
  WorldV3MapSights& sights_;
  const WorldV3PlayerModel* owner_ = nullptr;
  bool isLockedAsContinent_ = false;
  Ref<WorldV3AbstractCountryIndicatorView> indicatorView_;
  Ref<WorldV3OpponentProfileView> opponentProfileView_;
  Ref<WorldV3UpgradeIndicatorView> upgradeIndicatorView_;
  Ref<WorldV3QuestIndicatorView> questIndicatorView_;
};

}  // namespace game
