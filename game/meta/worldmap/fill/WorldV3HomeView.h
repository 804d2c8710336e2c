#pragma once
#include <optional>

#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/meta/worldmap/fill/WorldV3CountryTextureModel.h"
#include "game/meta/worldmap/rules/WorldV3CountryModel.h"

namespace game {
class PaintBucketInMainMenuButtonView;
class WorldV3CountryFillIndicatorView;
class WorldV3CountryFillView;
struct CountryMilestonesContentModel;

// What the home screen shows of the country that the player fills: how full it is, with a flag that says so at the end
// of the colour, the gifts on the way, and his ball. On the screen's top object, asleep while the screen is not shown.
class WorldV3HomeView : public Component {
 public:
  // ---- placed by the author ----
  Ref<WorldV3CountryFillView> countryFillView;
  Ref<WorldV3CountryFillIndicatorView> fillIndicatorView;
  float lowestIndicator = 0;  // it stays clear of what lies below the country
  Ref<Picture> flag;          // of the country, and its name; may be missing
  Ref<Label> title;
  Ref<Rect> playerAvatar;                                                // in the country's area
  Ref<PaintBucketInMainMenuButtonView> paintBucketInMainMenuButtonView;  // may be missing

  void Initialize();                                    // once; the others do it, too
  void UpdateView(const WorldV3CountryModel* country);  // its name and flag; null: it has none

  // ---- its shape ----
  // A new one, with the edge on which the flag moves; then call DoReset.
  void SetTextureDetails(const WorldV3CountryTextureModel& model);
  void DoReset();
  float ClampFractionToVisible(float value) const;  // from a part of the country to one of its picture

  // ---- how full it is ----
  void SetProgress(float value);
  // To what the player has now. Instantly, or counted up from what was shown last.
  Playback AnimateHomeToCurrent(bool instantly, bool playHaptics, float delay, Ease ease);
  void ResetSlidersToZero();
  void SetFillVisible(bool isVisible);
  void TryUpdateIndicatorTargetPosition();  // what the flag says, and where it stands
  void UpdateIndicatorPosition();
  void ShowIndicator();
  void HideIndicator();

  void SetPrizes(const CountryMilestonesContentModel& content);
  void SetPrizesEnabled(bool isEnabled);
  void SetAvatarVisibility(bool isVisible);

 private:
  void OnEnabled() override;
  void PlaceBall();
  float LowestIndicatorAt(float x) const;
  float HeightBelowBall(Vec2 place) const;

  std::optional<WorldV3CountryTextureModel> countryTextureModel_;
  Vec2 targetPosition_;                                  // of the flag
  float currentAnimatedProgress_ = 0, oldProgress_ = 0;  // shown now; and where the last change led
  bool isInitialized_ = false, isIndicatorVisible_ = false, isAvatarVisible_ = true;
};

}  // namespace game
