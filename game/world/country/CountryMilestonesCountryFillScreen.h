#pragma once
#include <cmath>
#include <optional>

#include "game/world/country/CountryMilestonesController.h"
#include "game/world/country/WorldV3CountryFillScreen.h"

namespace game {
class CountryMilestonesPrizeBubbleView;
class CurrencyFlyFx;
class WorldV3CountryFillIndicatorView;

// The fill screen with gifts, which open when the country's progress passes them, and a flag that follows the edge of
// the colour.
class CountryMilestonesCountryFillScreen : public WorldV3CountryFillScreen {
 public:
  // ---- set in the scene ----
  Ref<WorldV3CountryFillIndicatorView> fillIndicatorView;
  Ref<CurrencyFlyFx> prizeFly;
  struct Purse {
    Ref<Rect> place;  // inactive until a prize flies into it
    Ref<Picture> icon;
    Ref<Label> amount;
  } coins, gems;
  // true: the bar of points always starts full; false: a full bar stands for a whole country.
  bool fillsBar = false;
  // The country begins to grow this many seconds, plus the `delay` given to Show, after the points begin to flow. What
  // follows the growth, such as the prompt, comes later by the same time.
  float secondsToGrow = 0.3f;
  float HideFillHudDelay = 0.8f;  // seconds that the empty panel of points stays visible
  float secondsToOffer = 1;       // from the end of all animations until the button for a paint bucket appears

  CountryMilestonesCountryFillScreen() {
    secondsToConfetti = 1.1f;
    secondsToCelebrate = 1.4f;
  }

  void SetPrizes(const CountryMilestonesContentModel& content) override;
  void ApplyPaintbucket(float from, float to) override;

 private:
  void InitializeInternal() override;
  void OnLateFrame() override;
  Times TimesFor(float gain, float delay, bool offersPaintbucket) const override;
  Routine Offer(bool offersPaintbucket) override;
  float MostProgress() const override { return INFINITY; }
  bool OffersPaintbucket(const WorldV3CountryFillShow& how) const override;
  std::string PointsText(float points) const override;
  float FullBar(float fillAmount) const override { return fillsBar ? fillAmount : 1; }
  void SetStartState(float from, const WorldV3CountryFillShow& how) override;
  void ClaimMilestones(float to) override;
  bool HasClaimedMilestone() const override { return lastGiftClaimed_.has_value(); }
  void UpdateCountryFillTextValue(float countryFillValue, bool instantly) override;
  void HideText() override;
  void HidePrompt() override;
  Tween PromptComes(float seconds) override;
  void OnGiftClaimed(const CountryMilestonesGiftPrizeModel& prize, int index);
  void CollectPrize(const CountryMilestonesPrizeBubbleView& gift, const CountryMilestonesGiftPrizeModel& prize);

  std::optional<CountryMilestonesGiftPrizeModel> lastGiftClaimed_;  // in this Show
  int hiddenCoins_ = 0, hiddenGems_ = 0;                            // already paid, but in gifts that are still closed
  int lastFillPercentage_ = -1;
  Vec2 indicatorPlace_;  // where the flag moves to: the lower end of the colour's edge
};

}  // namespace game
