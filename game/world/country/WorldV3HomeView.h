#pragma once
#include <optional>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/world/country/WorldV3CountryTextureModel.h"
#include "game/world/state/WorldV3CountryModel.h"

namespace game {
class PaintBucketInMainMenuButtonView;
class WorldV3CountryFillIndicatorView;
class WorldV3CountryFillView;
struct CountryMilestonesContentModel;

// The content of the home screen: the country, which is coloured up to the player's progress, the indicator of this
// progress at the edge of the colour, the gifts, and the player's ball. Add this component to the screen's top object,
// which is inactive while the screen is hidden.
class WorldV3HomeView : public Component {
 public:
  // ---- set in the scene ----
  Ref<WorldV3CountryFillView> countryFillView;
  Ref<WorldV3CountryFillIndicatorView> fillIndicatorView;
  // Lowest Y of the indicator, above the lower edge of the country's area, so that the indicator does not cover what is
  // below the country. Beside the middle of the screen, the indicator may be up to 110 units lower.
  float lowestIndicator = 0;
  Ref<Picture> flag;       // the flag of the country; may be null
  Ref<Label> title;        // the name of the country; may be null
  Ref<Rect> playerAvatar;  // the player's ball, a child of the country's area
  Ref<PaintBucketInMainMenuButtonView> paintBucketInMainMenuButtonView;  // may be null

  void Initialize();                                    // works once; the other functions call it, too
  void UpdateView(const WorldV3CountryModel* country);  // name and flag; null: none

  // ---- shape ----
  // Sets the shape of the country, which decides where the indicator is. Call DoReset afterwards.
  void SetTextureDetails(const WorldV3CountryTextureModel& model);
  void DoReset();                                   // stops animations and shows the current progress
  float ClampFractionToVisible(float value) const;  // X of this progress, as a fraction of the picture's width

  // ---- progress ----
  void SetProgress(float value);
  // Shows the current progress, at once or counted up from the last shown one.
  Playback AnimateHomeToCurrent(bool instantly, bool playHaptics, float delay, Ease ease);
  void ResetSlidersToZero();
  void SetFillVisible(bool isVisible);
  void TryUpdateIndicatorTargetPosition();  // updates text and position of the indicator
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
  Vec2 targetPosition_;                                  // of the indicator
  float currentAnimatedProgress_ = 0, oldProgress_ = 0;  // the visible progress; the end of the last animation
  bool isInitialized_ = false, isIndicatorVisible_ = false, isAvatarVisible_ = true;
};

}  // namespace game
