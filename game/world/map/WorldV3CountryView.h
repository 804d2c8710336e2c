#pragma once
#include "game/common/Game.h"
#include "game/world/map/WorldV3MapSights.h"
#include "game/world/map/WorldV3Outlines.h"

namespace game {

// One country on the map of the world, with its look and its marks. Owned by WorldV3MapView.
class WorldV3CountryView {
 public:
  WorldV3CountryView(const WorldV3CountryModel& country, WorldV3MapSights& sights)
      : countryModel_(country), sights_(sights) {}

  const WorldV3CountryModel& CountryModel() const { return countryModel_; }
  const WorldV3PlayerModel* Owner() const { return owner_; }  // null: no owner
  WorldV3Outlines::Box Bounds() const;                        // of the mainland, on the map
  Vec3 GetCenterPosition() const;

  // ---- look; call WorldV3MapSights::FinishPainting after changes ----
  void SetOwner(const WorldV3PlayerModel* player);
  void SetLockedAsContinent(bool isLocked);
  bool IsLockedAsContinent() const { return isLockedAsContinent_; }
  void UpdateView();
  void PrepareFillAnimation();                   // raises the country, still without colour
  Wait PlayFillAnimation(float from, float to);  // the returned wait ends when the final flash begins
  void Flash();                                  // once; the country must be raised and full

  // ---- marks ----
  // Picture of the rival that owns the country; never shown on countries to choose.
  void SetProfilePictureEnabled(bool isEnabled);
  void ShowPickIndicator(int index);  // marks a country to choose; `index`: order of appearance
  void HidePickIndicator();
  void ShowUpgradeIndicator(const WorldV3CountryUpgradeModel& upgradeModel);  // for the player's countries
  void SetUpgradeIndicatorVisible(bool isVisible, bool instantly);
  void SetHighlighted(bool isHighlighted);
  Ref<WorldV3QuestIndicatorView> ShowQuestIndicator(const WorldV3ActiveQuestModel& quest);
  void Clear();  // removes marks and owner

  // ---- for callers outside this game ----
  void SetObjectPositionToCenter(Transform& object) const;  // `object` is then as far from the map as its parent

 private:
  bool IsLatest() const;  // true for the latest country of its owner that lies on an open continent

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
